type CutOptions = {
  numberOfLines: number
  /** Length of the toggle after the text, in characters. */
  toggleLength: number
}

/** Cuts a text after some lines and leaves space for a toggle. Returns undefined if the text fits. */
export const truncateText = (lines: string[], {numberOfLines, toggleLength}: CutOptions) => {
  if (numberOfLines <= 0 || lines.length <= numberOfLines) return undefined
  // Each line ends with the space or line break of the text.
  const shownLines = lines.slice(0, numberOfLines)
  const text = shownLines.join('').replace(/\s*\n\s*$/, '')
  const lastLength = shownLines.findLast(line => line.trim() !== '')?.trimEnd().length ?? 0
  if (lastLength > 2 && lastLength <= toggleLength) return `${text.trimEnd()}...`
  // Also removes the first half of a split emoji.
  return `${text.slice(0, -toggleLength).replace(/[\ud800-\udbff]$/, '')}...`
}
