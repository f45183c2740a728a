/** An invisible character. Parsers don't recognize a link or Markdown formatting that contains it. */
const wordJoiner = '\u2060'

/** For names in e-mails: stops e-mail programs from turning text that looks like an address into a link. */
export const preventAutoLinks = (text: string) =>
  text.replace(/\.(?=[\p{L}\p{N}])|:(?=\/\/)|@/gu, sign => sign + wordJoiner)

/**
 * Makes text appear literally in Markdown. The app's Markdown parser supports no backslash escapes, so
 * some characters are replaced by their full-width variants.
 */
export const escapeMarkdown = (text: string) =>
  text
    .replace(/\s+/g, ' ')
    .replaceAll('*', '＊')
    // Underscores within words, as in names of accounts, don't format.
    .replace(/(?<![\p{L}\p{N}])_|_(?![\p{L}\p{N}])/gu, '＿')
    .replace(/[[\]<~:@`]|\.(?=\S)/g, sign => sign + wordJoiner)

/** Like `escapeMarkdown`, for text between formatting characters, as in `**${name}**`. */
export const escapeFormattedMarkdown = (text = '') => wordJoiner + escapeMarkdown(text) + wordJoiner
