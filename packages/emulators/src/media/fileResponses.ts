import {isRecord} from '../checks.ts'
import {sendJson} from '../http.ts'
import type {Exchange} from '../http.ts'
import type {StoredFile} from '../World.ts'

export const describe = (file: StoredFile) => ({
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

const refusals = {
  400: 'Bad request',
  402: 'There is no room for it',
  403: 'Permission denied',
  404: 'Not found',
}

export const refuse = (exchange: Exchange, status: keyof typeof refusals) => {
  const message = refusals[status]
  return sendJson(exchange, {error: {code: status, message}}, status)
}

/** People store pictures and videos; anything else is plain bytes, which no browser opens as a page. */
export const readMediaType = (contentType: unknown) =>
  typeof contentType === 'string' && /^(image|video)\/(?!svg)[\w.+-]+$/i.test(contentType)
    ? contentType
    : 'application/octet-stream'

/** Stands in the answer's head when the file is fetched: one short line, in signs that fit there. */
const isHeaderText = (value: unknown) =>
  typeof value === 'string' && /^[\t\x20-\x7e]{0,250}$/.test(value)

/** What the client may say of a file; size, dates and owner are not among it. */
export const chosenMetadata = (metadata: Record<string, unknown>) =>
  Object.fromEntries([
    ...['cacheControl', 'contentDisposition', 'contentEncoding', 'contentLanguage']
      .filter(field => isHeaderText(metadata[field]))
      .map(field => [field, metadata[field]]),
    ...(isRecord(metadata.metadata) ? [['metadata', metadata.metadata]] : []),
  ])
