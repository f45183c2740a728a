import {decomposeForSearch} from '@/translations/textHelpers'

/** Text before the match is shortened to its end, text after the match to its beginning. */
const maxTextBefore = 20
const shortenedTextBefore = 15
const maxLineLength = 40

/** Finds the range of the text that matches, whose length can differ: "strasse" matches "Straße". */
const findRange = (text: string, foldedSearch: string) => {
  let folded = ''
  let position = 0
  // For each letter of the folded text, the range of the character that it comes from.
  const ranges: [start: number, end: number][] = []
  for (const char of text) {
    const end = position + char.length
    const letters = decomposeForSearch(char)
    for (let index = 0; index < letters.length; index += 1) ranges.push([position, end])
    folded += letters
    position = end
  }
  const index = folded.indexOf(foldedSearch)
  return index < 0 ? null : [ranges[index][0], ranges[index + foldedSearch.length - 1][1]]
}

/** Finds the first text that contains the search text, shortened to one line around the match. */
export const findHighlight = (texts: readonly string[], searchText: string) => {
  const foldedSearch = decomposeForSearch(searchText).trim()
  if (foldedSearch === '') return null
  for (const text of texts) {
    const range = findRange(text, foldedSearch)
    if (!range) continue
    const start = text.slice(0, range[0])
    const before = start.length <= maxTextBefore ? start : `…${start.slice(-shortenedTextBefore)}`
    const match = text.slice(...range)
    const rest = text.slice(range[1])
    const remainingLength = Math.max(0, maxLineLength - before.length - match.length)
    return {
      after: rest.length <= remainingLength ? rest : `${rest.slice(0, remainingLength)}…`,
      before,
      match,
    }
  }
  return null
}
