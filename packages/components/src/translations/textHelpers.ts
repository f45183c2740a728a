const emoji = [
  '[\\u{10000}-\\u{10FFFF}]',
  '[\\u0023-\\u0039]\\uFE0F?\\u20E3',
  '[\\u2190-\\u21FF\\u2600-\\u27BF\\u23E9-\\u23F3\\u23F8-\\u23FA\\u25AA-\\u25AB\\u25FB-\\u25FE]',
  '[\\u00A9\\u00AE\\u203C\\u2049\\u2122\\u2139\\u231A\\u231B\\u2328\\u23CF\\u24C2\\u25B6\\u25C0]',
  '[\\u2934\\u2935\\u2B05-\\u2B07\\u2B1B\\u2B1C\\u2B50\\u2B55\\u3030\\u303D\\u3297\\u3299]',
].join('|')
const anyEmoji = new RegExp(emoji, 'u')
const onlyEmoji = new RegExp(`^(?:${emoji})+$`, 'u')

/** @public */
export const StringContainsEmoji = (text: string) => anyEmoji.test(text)

/** Returns false for joined emoji, because the zero-width joiner isn't an emoji. */
export const StringContainsOnlyEmoji = (text: string) => onlyEmoji.test(text)

/**
 * Plain letters for those that Unicode doesn't decompose, and for old forms of kanji that are common in names:
 * "ßss" replaces "ß" by "ss".
 */
const plainLetters = new Map(
  'ßss æae ðd đd ıi łl øo œoe þth 嶋島 廣広 德徳 惠恵 櫻桜 澤沢 濱浜 濵浜 瀨瀬 眞真 國国 邉辺 邊辺 髙高 齊斉 齋斎 﨑崎 嵜崎 𠮷吉 冨富 瀧滝 龍竜 舘館 峯峰 渕淵 榮栄 條条'
    .split(' ')
    .map(([letter, ...plain]) => [letter, plain.join('')]),
)
const replacedLetters = new RegExp(`[${[...plainLetters.keys()].join('')}]`, 'gu')

/**
 * Removes accents, apostrophes, quotation marks and case, and converts katakana and half-width or full-width
 * characters: users type ランニング, らんにんぐ or ﾗﾝﾆﾝｸﾞ for the same word, and obrien for O’Brien.
 */
export const decomposeForSearch = (text: string) =>
  text
    // Before normalizing, which turns ´ into a space.
    .replace(/['‘’ʻʼ´`"“”]/g, '')
    .normalize('NFKD')
    // The accents of Latin letters, the vowel marks and hamzas of Arabic, and invisible characters, such as those
    // that select a form of a kanji.
    .replace(/[\u0300-\u036f\u064b-\u0655\u200b-\u200f]|[\u{e0100}-\u{e01ef}]/gu, '')
    // Independent of the locale: Turkish would convert "I" to "ı".
    .toLowerCase()
    .replace(replacedLetters, letter => plainLetters.get(letter) ?? letter)
    .replace(/[ァ-ヶ]/g, kana => String.fromCharCode(kana.charCodeAt(0) - 0x60))

/** Normalizes text for search: no accents, lower case, trimmed. */
export const NormalizeForSearch = (text?: string | null) =>
  // Most names need nothing else, and Hermes calls Java to normalize a text.
  /^[\w ]*$/.test(text ?? '')
    ? (text ?? '').toLowerCase().trim()
    : decomposeForSearch(text ?? '')
        // Users also search for 山田 花子 and 박 지훈 without the space.
        .replace(/(?<=[\u1100-\u11ff\u3005-\u9fff])[\s・]+(?=[\u1100-\u11ff\u3005-\u9fff])/g, '')
        .trim()

/**
 * Whether a text contains a search query that was normalized by `NormalizeForSearch`. An empty
 * query matches at once, without normalizing thousands of names.
 */
export const matchesSearch = (text: string | null | undefined, query: string) =>
  query === '' || NormalizeForSearch(text).includes(query)

/** Whether a text starts with Japanese or Chinese characters, where a single one can be a word. */
export const isWrittenWithoutSpaces = (text: string) =>
  /^[\u3005-\u30ff\u3400-\u9fff\uf900-\ufaff]/.test(text)

/**
 * Puts a single space before each word of a normalized text, in place of punctuation: "Bob" also finds
 * "Robert (Bob) Smith", and "Jones" finds "Ann Smith-Jones".
 */
export const toSearchableWords = (text: string) =>
  ` ${text}`.replace(/[\s.,&()・=‐–-]+/g, ' ').trimEnd()

/**
 * Whether a text contains a normalized query. A single word matches the start of any word; several words
 * match only the start of the text. Japanese, Chinese and Korean names have no spaces, so those queries
 * match anywhere.
 */
export const matchesWordStart = (searchableWords: string, query: string) => {
  const words = toSearchableWords(query)
  if (query.includes(' ')) return searchableWords.startsWith(words)
  const hasSpaces = !isWrittenWithoutSpaces(query) && !/^[\u1100-\u11ff]/.test(query)
  return searchableWords.includes(hasSpaces ? words : words.trim())
}

const articles = new Set(['', 'a', 'an', 'the'])

/** The initials of the first two words, without articles: 'The Running Club' becomes 'RC'. */
export const firstTwoWordsAcronym = (text: string) =>
  text
    .toLowerCase()
    .replace(/[^a-z0-9 ]/g, '')
    .split(' ')
    .filter(word => !articles.has(word))
    .slice(0, 2)
    .map(word => word[0])
    .join('')
    .toUpperCase()

/**
 * Capitalizes the first letter of each word. For texts that users write: iOS also converts the other letters to
 * lower case with `textTransform: 'capitalize'`, so that "VIP" becomes "Vip".
 */
export const capitalizeWords = (text: string) =>
  text.replace(/(?:^|[\s"([{])'?[^\s"'([{]/g, start => start.toUpperCase())

export const titleCase = (text: string) => capitalizeWords(text.toLowerCase())

/** Shortens a text at a space to fit the length. @public */
export const truncateString = (text: string, maxLength: number) => {
  if (text.length <= maxLength) return text
  const start = text.slice(0, maxLength - 1)
  return `${start.slice(0, Math.max(start.lastIndexOf(' '), 0))}...`
}

/** Shortens a text after the word that exceeds the length. @public */
export const truncateStringOnWords = (text: string, maxLength: number) => {
  if (text.length <= maxLength) return text
  let shortened = ''
  for (const run of text.split(/\b/)) {
    shortened += run
    if (shortened.length > maxLength) break
  }
  return `${shortened}...`
}
