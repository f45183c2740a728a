/** Behind a sign it keeps a reader of Markdown from joining that to the next, and nobody sees it. */
const joiner = '\u2060'

/**
 * A name, or what else people write, inside a text of the feed: its signs stay signs. The feed's reader
 * knows no escapes, so a few give way to their wide twins.
 */
export const asWritten = (text = '') =>
  joiner +
  text
    .replace(/\s+/g, ' ')
    .replaceAll('*', '＊')
    .replaceAll('_', '＿')
    .replace(/[[\]<~:@]|\.(?=\S)/g, sign => sign + joiner) +
  joiner
