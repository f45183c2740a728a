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

/** Letters that Unicode doesn't decompose. */
const plainLetters = new Map(
  Object.entries({ß: 'ss', æ: 'ae', ð: 'd', đ: 'd', ı: 'i', ł: 'l', ø: 'o', œ: 'oe', þ: 'th'}),
)

/**
 * Removes accents, and converts katakana and half-width or full-width characters: users type ランニング,
 * らんにんぐ or ﾗﾝﾆﾝｸﾞ for the same word. iPhones type ’ instead of '.
 */
export const decomposeForSearch = (text: string) =>
  text
    .replace(/[‘’ʼ´`]/g, "'")
    .normalize('NFKD')
    .replace(/[\u0300-\u036f]/g, '')
    .replace(/[ßæðđıłøœþ]/gi, letter => plainLetters.get(letter.toLowerCase()) ?? letter)
    .replace(/[ァ-ヶ]/g, kana => String.fromCharCode(kana.charCodeAt(0) - 0x60))

/** Normalizes text for search: no accents, lower case, trimmed. */
export const NormalizeForSearch = (text?: string | null) =>
  decomposeForSearch(text ?? '')
    // Users also search for 山田 花子 without the space.
    .replace(/(?<=[\u3005-\u9fff])\s+(?=[\u3005-\u9fff])/g, '')
    .toLocaleLowerCase()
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
 * Puts a single space before each word of a normalized text, in place of opening brackets and quotation
 * marks: "Bob" also finds "Robert (Bob) Smith".
 */
export const toSearchableWords = (text: string) => ` ${text}`.replace(/\s+["'“(]*/g, ' ')

/**
 * Converts a normalized query to one that only matches at the start of a word, in a text converted by
 * `toSearchableWords`. Japanese and Chinese queries match anywhere, because they have no spaces between
 * words.
 */
export const toWordStartQuery = (query: string) =>
  isWrittenWithoutSpaces(query) ? query : toSearchableWords(query)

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
