/** Behind a sign it keeps a reader from joining that to the next, and nobody sees it. */
const joiner = '\u2060'

/** A name in a mail, whose reader's program makes a link of whatever looks like an address. */
export const withoutLinks = (text: string) =>
  text.replace(/\.(?=[\p{L}\p{N}])|:(?=\/\/)|@/gu, sign => sign + joiner)

/**
 * A text in which nobody means Markdown: its signs stay signs. The app's readers know no escapes, so a
 * few give way to their wide twins.
 */
export const withoutMarks = (text: string) =>
  text
    .replace(/\s+/g, ' ')
    .replaceAll('*', '＊')
    .replaceAll('_', '＿')
    .replace(/[[\]<~:@`]|\.(?=\S)/g, sign => sign + joiner)

/** A name, or what else people write, between the marks of the feed. */
export const asWritten = (text = '') => joiner + withoutMarks(text) + joiner
