import {japaneseCharacters} from './japanese'

const blankInsideJapanese = new RegExp(
  `(?<=[${japaneseCharacters}]) (?=[${japaneseCharacters}])`,
  'g',
)

type CutOptions = {
  numberOfLines: number
  /** Characters that the toggle behind the text takes up. */
  toggleLength: number
}

/**
 * The first lines of a text with room for a toggle at the end of the last one, or nothing when the
 * text fits.
 */
export const cutText = (lines: string[], {numberOfLines, toggleLength}: CutOptions) => {
  if (numberOfLines <= 0 || lines.length <= numberOfLines) return undefined
  const shownLines = lines.slice(0, numberOfLines)
  const lastLength = shownLines[numberOfLines - 1].trimEnd().length
  if (lastLength > 2 && lastLength <= toggleLength) {
    const text = shownLines.map(line => line.trim()).join(' ')
    return `${text.replace(blankInsideJapanese, '').trim()}...`
  }
  // Half an emoji would show as a broken character.
  const text = shownLines
    .join('')
    .slice(0, -toggleLength)
    .replace(/[\ud800-\udbff]$/, '')
  return `${text}...`
}
