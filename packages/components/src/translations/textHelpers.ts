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

/** Joined emoji don't count: the character between them is none. */
export const StringContainsOnlyEmoji = (text: string) => onlyEmoji.test(text)

/** People type ランニング, らんにんぐ and ﾗﾝﾆﾝｸﾞ for the same word; wide letters are letters too. */
export const decomposeForSearch = (text: string) =>
  text
    .normalize('NFKD')
    .replace(/[\u0300-\u036f]/g, '')
    .replace(/[ァ-ヶ]/g, kana => String.fromCharCode(kana.charCodeAt(0) - 0x60))

/** The form in which a search compares texts: without accents, capitals and outer blanks. */
export const NormalizeForSearch = (text?: string | null) =>
  decomposeForSearch(text ?? '')
    // 山田 花子 is looked for as 山田花子, too.
    .replace(/(?<=[\u3005-\u9fff])\s+(?=[\u3005-\u9fff])/g, '')
    .toLocaleLowerCase()
    .trim()

/**
 * Whether a text holds what `NormalizeForSearch` made of a search. Nothing is in all of them: thousands
 * of names are not read for that.
 */
export const holdsSearch = (text: string | null | undefined, wanted: string) =>
  wanted === '' || NormalizeForSearch(text).includes(wanted)

/** Japanese and Chinese: one letter can be a word there. */
export const isWrittenWithoutBlanks = (text: string) =>
  /^[\u3005-\u30ff\u3400-\u9fff\uf900-\ufaff]/.test(text)

/**
 * What to look for in a text with a blank before each word, to find words that begin so. Both are
 * normalised. Japanese and Chinese have no blanks: there a word may begin anywhere.
 */
export const toWordStart = (wanted: string) =>
  isWrittenWithoutBlanks(wanted) ? wanted : ` ${wanted}`

const articles = new Set(['', 'a', 'an', 'the'])

/** The initials of a label: 'The Running Club' gives 'RC'. */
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

export const titleCase = (text: string) =>
  text.toLowerCase().replace(/(?:^|[\s"'([{])[^\s"'([{]/g, start => start.toUpperCase())

/** Shortens a text at a blank to fit the length. @public */
export const truncateString = (text: string, maxLength: number) => {
  if (text.length <= maxLength) return text
  const start = text.slice(0, maxLength - 1)
  return `${start.slice(0, Math.max(start.lastIndexOf(' '), 0))}...`
}

/** Shortens a text after the word that crosses the length. @public */
export const truncateStringOnWords = (text: string, maxLength: number) => {
  if (text.length <= maxLength) return text
  let shortened = ''
  for (const run of text.split(/\b/)) {
    shortened += run
    if (shortened.length > maxLength) break
  }
  return `${shortened}...`
}
