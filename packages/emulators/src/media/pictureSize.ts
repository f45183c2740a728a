type Size = {height: number; width: number}

/** Longer than any screenshot, in widths or heights. */
const longest = 50

/**
 * Screens draw a picture in the shape that its sender tells. One without end would push everything else
 * away: such a size counts as unknown.
 */
export function readSize(height: unknown, width: unknown): Size {
  const isKnown = typeof height === 'number' && typeof width === 'number' && width > 0
  const ratio = isKnown ? height / width : 0
  return isKnown && ratio >= 1 / longest && ratio <= longest
    ? {height, width}
    : {height: 0, width: 0}
}
