import {isRecord} from './functions/callable.ts'
import {BadRequestError, readBytes, readJson, sendJson} from './http.ts'
import type {Exchange, Handler} from './http.ts'
import {newId} from './signIn/Accounts.ts'
import type {StoredFile, World} from './World.ts'
import {drawSampleImage} from './world/sampleImages.ts'

type Upload = {
  bucket: string
  chunks: Buffer[]
  metadata: Record<string, unknown>
  name: string
  ownerId: string
  size: number
}

const objectPath = /^\/v0\/b\/([^/]+)\/o(?:\/(.*))?$/

const describe = (file: StoredFile) => ({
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

const refuse = (exchange: Exchange, status: 400 | 403 | 404) => {
  const message = {400: 'Bad request', 403: 'Permission denied', 404: 'Not found'}[status]
  return sendJson(exchange, {error: {code: status, message}}, status)
}

/** What the client may say of a file; size, dates and owner are not among it. */
const chosenMetadata = (metadata: Record<string, unknown>) =>
  Object.fromEntries(
    ['cacheControl', 'contentDisposition', 'contentEncoding', 'contentLanguage', 'metadata']
      .filter(field => metadata[field] !== undefined && metadata[field] !== null)
      .map(field => [field, metadata[field]]),
  )

/** The two parts of a small upload: its metadata, then its bytes exactly as they are. */
function splitParts(body: Buffer, contentType: string) {
  const boundary = /boundary=(?:"([^"]+)"|([^;]+))/.exec(contentType)
  const line = `--${boundary?.[1] ?? boundary?.[2] ?? ''}`
  const second = body.indexOf(`\r\n${line}`, line.length)
  const end = body.lastIndexOf(`\r\n${line}--`)
  const head = body.indexOf('\r\n\r\n')
  const dataHead = body.indexOf('\r\n\r\n', second)
  if (!boundary || second < 0 || end < dataHead || head < 0 || dataHead < 0) {
    throw new BadRequestError('The upload has no two parts')
  }
  const json: unknown = JSON.parse(body.subarray(head + 4, second).toString())
  const type = /content-type:\s*([^\r]+)/i.exec(body.subarray(second, dataHead).toString())
  const metadata: Record<string, unknown> = isRecord(json) ? json : {}
  metadata.contentType ??= type?.[1]
  return {bytes: body.subarray(dataHead + 4, end), metadata}
}

export function createStorageHandler(world: World): Handler {
  const uploads = new Map<string, Upload>()

  const store = (upload: Upload) => {
    const now = Date.now()
    const {contentType} = upload.metadata
    const file: StoredFile = {
      bucket: upload.bucket,
      bytes: Buffer.concat(upload.chunks),
      contentType: typeof contentType === 'string' ? contentType : 'application/octet-stream',
      created: now,
      extra: chosenMetadata(upload.metadata),
      name: upload.name,
      ownerId: upload.ownerId,
      token: newId(32),
      updated: now,
    }
    world.files.set(`${file.bucket}/${file.name}`, file)
    world.changed()
    return describe(file)
  }

  const continueUpload = async (exchange: Exchange, id: string) => {
    const {request, response} = exchange
    const upload = uploads.get(id)
    if (!upload) return refuse(exchange, 404)
    const command = String(request.headers['x-goog-upload-command'] ?? '')
    if (command.includes('cancel')) {
      uploads.delete(id)
      return sendJson(exchange, {})
    }
    if (command.includes('upload')) {
      const offset = Number(request.headers['x-goog-upload-offset'] ?? 0)
      if (offset !== upload.size) return refuse(exchange, 400)
      const bytes = await readBytes(request)
      upload.chunks.push(bytes)
      upload.size += bytes.length
    }
    response.setHeader('X-Goog-Upload-Size-Received', String(upload.size))
    const isLast = command.includes('finalize')
    response.setHeader('X-Goog-Upload-Status', isLast ? 'final' : 'active')
    if (!isLast) return sendJson(exchange, {})
    uploads.delete(id)
    return sendJson(exchange, store(upload))
  }

  const startUpload = async (exchange: Exchange, bucket: string, ownerId: string) => {
    const {origin, request, response, url} = exchange
    const name = url.searchParams.get('name') ?? ''
    if (request.headers['x-goog-upload-protocol'] === 'multipart') {
      const contentType = request.headers['content-type'] ?? ''
      const {bytes, metadata} = splitParts(await readBytes(request), contentType)
      const fileName = name || String(metadata.name ?? '')
      if (fileName === '') return refuse(exchange, 400)
      const upload = {
        bucket,
        chunks: [bytes],
        metadata,
        name: fileName,
        ownerId,
        size: bytes.length,
      }
      return sendJson(exchange, store(upload))
    }
    const metadata = await readJson(request)
    if (name === '') return refuse(exchange, 400)
    const id = newId(32)
    uploads.set(id, {
      bucket,
      chunks: [],
      metadata: isRecord(metadata) ? metadata : {},
      name,
      ownerId,
      size: 0,
    })
    response.setHeader('X-Goog-Upload-Status', 'active')
    response.setHeader('X-Goog-Upload-URL', `${origin}/v0/b/${bucket}/o?upload_id=${id}`)
    return sendJson(exchange, {})
  }

  const list = (exchange: Exchange, bucket: string) => {
    const prefix = exchange.url.searchParams.get('prefix') ?? ''
    const names = [...world.files.values()]
      .filter(file => file.bucket === bucket && file.name.startsWith(prefix))
      .map(({name}) => name)
      .sort()
    const isDeeper = (name: string) => name.slice(prefix.length).includes('/')
    const folder = (name: string) => name.slice(0, name.indexOf('/', prefix.length) + 1)
    return sendJson(exchange, {
      items: names.filter(name => !isDeeper(name)).map(name => ({bucket, name})),
      prefixes: [...new Set(names.filter(isDeeper).map(folder))],
    })
  }

  return async exchange => {
    const {path, request, response, url} = exchange
    const sample = drawSampleImage(path)
    if (sample) {
      response.writeHead(200, {'Cache-Control': 'max-age=604800', 'Content-Type': 'image/svg+xml'})
      response.end(sample)
      return true
    }
    const [, bucket, encodedName] = objectPath.exec(path) ?? []
    if (!bucket) return false
    const uploadId = url.searchParams.get('upload_id')
    if (uploadId) return continueUpload(exchange, uploadId)

    const token = (request.headers.authorization ?? '').replace(/^(Firebase|Bearer) /, '')
    const person = world.accounts.readIdToken(token)
    const ownerId = person && !person.isAnonymous ? person.userId : null
    const key = `${bucket}/${decodeURIComponent(encodedName ?? '')}`
    const file = world.files.get(key)

    if (request.method === 'GET' && url.searchParams.get('alt') === 'media') {
      if (!file) return refuse(exchange, 404)
      if (!ownerId && url.searchParams.get('token') !== file.token) return refuse(exchange, 403)
      response.writeHead(200, {
        'Cache-Control': String(file.extra.cacheControl ?? 'no-cache'),
        'Content-Length': file.bytes.length,
        'Content-Type': file.contentType,
      })
      response.end(file.bytes)
      return true
    }
    if (!ownerId) return refuse(exchange, 403)
    if (request.method === 'POST') {
      const name = url.searchParams.get('name') ?? ''
      const known = world.files.get(`${bucket}/${name}`)
      if (known && known.ownerId !== ownerId) return refuse(exchange, 403)
      return startUpload(exchange, bucket, ownerId)
    }
    if (!encodedName && request.method === 'GET') return list(exchange, bucket)
    if (!file) return refuse(exchange, 404)
    if (request.method === 'GET') return sendJson(exchange, describe(file))
    if (file.ownerId !== ownerId) return refuse(exchange, 403)
    if (request.method === 'DELETE') {
      world.files.delete(key)
      world.changed()
      response.writeHead(204).end()
      return true
    }
    const metadata = await readJson(request)
    if (!isRecord(metadata)) return refuse(exchange, 400)
    file.extra = {...file.extra, ...chosenMetadata(metadata)}
    if (typeof metadata.contentType === 'string') file.contentType = metadata.contentType
    file.updated = Date.now()
    world.changed()
    return sendJson(exchange, describe(file))
  }
}
