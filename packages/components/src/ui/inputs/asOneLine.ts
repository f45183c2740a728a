/** Marks that turn the direction of writing, and what no key types. */
const unseen = /[\p{Cc}\u061c\u200e\u200f\u202a-\u202e\u2066-\u2069]/gu

/** What is pasted from a table or a web page brings signs that no name may hold, and nobody sees. */
export const asOneLine = (text: string) =>
  text.replaceAll(/[\t\r\n\v\f\u2028\u2029]+/g, ' ').replaceAll(unseen, '')
