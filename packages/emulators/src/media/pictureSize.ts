type Size = {height: number; width: number}

/** The highest ratio between the two sides. Screenshots have a lower one. */
const maxAspectRatio = 50

/**
 * Screens use the aspect ratio sent with a picture. An extreme one would push other content off the
 * screen, so it counts as unknown.
 */
export function readSize(height: unknown, width: unknown): Size {
  const isValid = typeof height === 'number' && typeof width === 'number' && width > 0
  const ratio = isValid ? height / width : 0
  return isValid && ratio >= 1 / maxAspectRatio && ratio <= maxAspectRatio
    ? {height, width}
    : {height: 0, width: 0}
}
