import {japaneseCharacters} from './japanese'

const breakInsideJapanese = new RegExp(
  `(?<=[${japaneseCharacters}])\\n(?=[${japaneseCharacters}])`,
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
    // Lines that end with a line break of the text still contain it.
    const text = shownLines.join('\n').replace(breakInsideJapanese, '')
    return `${text.replace(/\s*\n\s*/g, ' ').trim()}...`
  }
  // Removes the first half of a split emoji.
  const text = shownLines
    .join('')
    .slice(0, -toggleLength)
    .replace(/[\ud800-\udbff]$/, '')
  return `${text}...`
}
