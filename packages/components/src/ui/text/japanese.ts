/**
 * Range of Japanese characters and punctuation, for regular expressions. Japanese has no spaces between
 * words.
 */
export const japaneseCharacters = '\u3000-\u30ff\u3400-\u9fff\uf900-\ufaff\uff00-\uffef'
