import {decomposeForSearch} from '@/translations/textHelpers'

/** Text before the match is shortened to its end, text after the match to its beginning. */
const maxTextBefore = 20
const shortenedTextBefore = 15
const maxLineLength = 40

/**
 * Normalizes each character but keeps the text's length, so that an index in the result is valid in
 * the text.
 */
const fold = (text: string) =>
  Array.from(text, char => {
    const plain = decomposeForSearch(char).normalize('NFC').toLocaleLowerCase()
    return plain.length === char.length ? plain : char
  }).join('')

/** Finds the first text that contains the search text, shortened to one line around the match. */
export const findHighlight = (texts: readonly string[], searchText: string) => {
  const foldedSearch = fold(searchText.trim())
  if (foldedSearch === '') return null
  for (const text of texts) {
    const matchIndex = fold(text).indexOf(foldedSearch)
    if (matchIndex < 0) continue
    const start = text.slice(0, matchIndex)
    const before = start.length <= maxTextBefore ? start : `…${start.slice(-shortenedTextBefore)}`
    const match = text.slice(matchIndex, matchIndex + foldedSearch.length)
    const rest = text.slice(matchIndex + foldedSearch.length)
    const remainingLength = Math.max(0, maxLineLength - before.length - match.length)
    return {
      after: rest.length <= remainingLength ? rest : `${rest.slice(0, remainingLength)}…`,
      before,
      match,
    }
  }
  return null
}
