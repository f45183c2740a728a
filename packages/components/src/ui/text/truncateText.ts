import {japaneseCharacters} from './japanese'

const spaceInsideJapanese = new RegExp(
  `(?<=[${japaneseCharacters}]) (?=[${japaneseCharacters}])`,
  'g',
)

type CutOptions = {
  numberOfLines: number
  /** Length of the toggle after the text, in characters. */
  toggleLength: number
}

/** Cuts a text after some lines and leaves space for a toggle. Returns undefined if the text fits. */
export const truncateText = (lines: string[], {numberOfLines, toggleLength}: CutOptions) => {
  if (numberOfLines <= 0 || lines.length <= numberOfLines) return undefined
  const shownLines = lines.slice(0, numberOfLines)
  const lastLength = shownLines[numberOfLines - 1].trimEnd().length
  if (lastLength > 2 && lastLength <= toggleLength) {
    const text = shownLines.map(line => line.trim()).join(' ')
    return `${text.replace(spaceInsideJapanese, '').trim()}...`
  }
  // Removes the first half of a split emoji.
  const text = shownLines
    .join('')
    .slice(0, -toggleLength)
    .replace(/[\ud800-\udbff]$/, '')
  return `${text}...`
}
