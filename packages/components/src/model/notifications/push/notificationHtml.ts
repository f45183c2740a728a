import type {PushNotificationPayload} from './PushNotificationPayload'

const escapes = [
  ['&', '&amp;'],
  ['<', '&lt;'],
  ['\n', '<br>'],
] as const

const toHtml = (text: string) =>
  escapes.reduce((html, [letter, mark]) => html.replaceAll(letter, mark), text)

const toText = (html: string) =>
  escapes.reduceRight((text, [letter, mark]) => text.replaceAll(mark, letter), html)

const textFields = ['body', 'subtitle', 'summary', 'text', 'title']

const mapTexts = (
  {data, ...notification}: PushNotificationPayload,
  rewrite: (text: string) => string,
): PushNotificationPayload => ({
  ...JSON.parse(JSON.stringify(notification), (key, value) =>
    textFields.includes(key) && typeof value === 'string' ? rewrite(value) : value,
  ),
  ...(data && {data}),
})

/** Android parses notification texts as HTML, and would drop everything after a "<". */
export const asHtml = (notification: PushNotificationPayload) => mapTexts(notification, toHtml)

export const fromHtml = (notification: PushNotificationPayload) => mapTexts(notification, toText)
