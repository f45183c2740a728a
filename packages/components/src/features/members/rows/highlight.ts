import {decomposeForSearch} from '@/translations/textHelpers'

/** What stands before a find is cut to its end, and the whole line to its beginning. */
const longestStart = 20
const keptStart = 15
const longestLine = 40

/** As long as the text itself, so that a place in one is the same place in the other. */
const fold = (text: string) =>
  Array.from(text, char => {
    const plain = decomposeForSearch(char).normalize('NFC').toLocaleLowerCase()
    return plain.length === char.length ? plain : char
  }).join('')

/** The first of the texts that holds what was searched for, cut to a line around it. */
export const findHighlight = (texts: readonly string[], searchText: string) => {
  const wanted = fold(searchText.trim())
  if (wanted === '') return null
  for (const text of texts) {
    const place = fold(text).indexOf(wanted)
    if (place < 0) continue
    const start = text.slice(0, place)
    const before = start.length <= longestStart ? start : `…${start.slice(-keptStart)}`
    const match = text.slice(place, place + wanted.length)
    const rest = text.slice(place + wanted.length)
    const room = Math.max(0, longestLine - before.length - match.length)
    return {after: rest.length <= room ? rest : `${rest.slice(0, room)}…`, before, match}
  }
  return null
}
