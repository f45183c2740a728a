/**
 * Parses the leading integer, without its sign; 0 if there is none. NFKC converts the full-width digits of
 * Japanese keyboards.
 */
export const readWholeNumber = (text: string) =>
  Math.abs(Number.parseInt(text.normalize('NFKC'), 10)) || 0
