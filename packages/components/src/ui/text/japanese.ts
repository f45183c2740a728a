/** Japanese script and punctuation: running text that puts no blanks between its words. */
export const japaneseCharacters = '\u3000-\u30ff\u3400-\u9fff\uf900-\ufaff\uff00-\uffef'
