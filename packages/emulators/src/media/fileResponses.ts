import {isRecord} from '../checks.ts'
import {sendJson} from '../http.ts'
import type {Exchange} from '../http.ts'
import type {StoredFile} from '../World.ts'

export const describeFile = (file: StoredFile) => ({
  bucket: file.bucket,
  contentType: file.contentType,
  downloadTokens: file.token,
  generation: String(file.created),
  metageneration: '1',
  name: file.name,
  size: String(file.bytes.length),
  timeCreated: new Date(file.created).toISOString(),
  updated: new Date(file.updated).toISOString(),
  ...file.extra,
})

const errorMessages = {
  400: 'Bad request',
  402: 'There is no room for it',
  403: 'Permission denied',
  404: 'Not found',
}

export const sendError = (exchange: Exchange, status: keyof typeof errorMessages) => {
  const message = errorMessages[status]
  return sendJson(exchange, {error: {code: status, message}}, status)
}

/** Only images and videos keep their type. Browsers download other files instead of opening them. */
export const readMediaType = (contentType: unknown) =>
  typeof contentType === 'string' && /^(image|video)\/(?!svg)[\w.+-]+$/i.test(contentType)
    ? contentType
    : 'application/octet-stream'

/** These values become HTTP headers when the file is downloaded: one short line of ASCII. */
const isHeaderText = (value: unknown) =>
  typeof value === 'string' && /^[\t\x20-\x7e]{0,250}$/.test(value)

/** Picks the metadata that clients can set. Size, dates and owner are set by the server. */
export const pickClientMetadata = (metadata: Record<string, unknown>) =>
  Object.fromEntries([
    ...['cacheControl', 'contentDisposition', 'contentEncoding', 'contentLanguage']
      .filter(field => isHeaderText(metadata[field]))
      .map(field => [field, metadata[field]]),
    ...(isRecord(metadata.metadata) ? [['metadata', metadata.metadata]] : []),
  ])
