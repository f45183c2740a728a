/** The address in its parts, or nothing when the text is no absolute address. */
export const parseUrl = (text: string) => {
  try {
    return new URL(text)
  } catch {
    return undefined
  }
}
