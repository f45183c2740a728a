/** Bidirectional formatting characters and control characters. */
const invisibleCharacters = /[\p{Cc}\u061c\u200e\u200f\u202a-\u202e\u2066-\u2069]/gu

/** Removes line breaks and invisible characters, which text pasted from tables and web pages may contain. */
export const toSingleLine = (text: string) =>
  text.replaceAll(/[\t\r\n\v\f\u2028\u2029]+/g, ' ').replaceAll(invisibleCharacters, '')

/** Browsers don't show these characters as line breaks. Text pasted from presentations may contain them. */
export const convertLineBreaks = (text: string) => text.replaceAll(/[\v\f\u2028\u2029]/g, '\n')
