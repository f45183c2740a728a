/** Parses an absolute URL; undefined if the text isn't one. */
export const parseUrl = (text: string) => {
  try {
    return new URL(text)
  } catch {
    return undefined
  }
}
