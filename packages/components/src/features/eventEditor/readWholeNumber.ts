/** The number that a text begins with, never below 0. Japanese keyboards write wide digits. */
export const readWholeNumber = (text: string) =>
  Math.abs(Number.parseInt(text.normalize('NFKC'), 10)) || 0
