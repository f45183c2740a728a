import type {PushNotificationPayload} from './PushNotificationPayload'

const marks = [
  ['&', '&amp;'],
  ['<', '&lt;'],
  ['\n', '<br>'],
] as const

const toHtml = (text: string) =>
  marks.reduce((html, [letter, mark]) => html.replaceAll(letter, mark), text)

const toText = (html: string) =>
  marks.reduceRight((text, [letter, mark]) => text.replaceAll(mark, letter), html)

const words = ['body', 'subtitle', 'summary', 'text', 'title']

const rewriteWords = (
  {data, ...notification}: PushNotificationPayload,
  rewrite: (text: string) => string,
): PushNotificationPayload => ({
  ...JSON.parse(JSON.stringify(notification), (key, value) =>
    words.includes(key) && typeof value === 'string' ? rewrite(value) : value,
  ),
  ...(data && {data}),
})

/** For a phone that takes the words of a notification for HTML: it would leave out what follows a "<". */
export const asHtml = (notification: PushNotificationPayload) => rewriteWords(notification, toHtml)

export const asWritten = (notification: PushNotificationPayload) =>
  rewriteWords(notification, toText)
