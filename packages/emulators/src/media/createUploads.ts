import {isRecord} from '../checks.ts'
import {HOUR} from '../durations.ts'
import {BadRequestError, readBytes, readJson, sendJson, TooLargeError} from '../http.ts'
import type {Exchange} from '../http.ts'
import {newId} from '../ids.ts'
import {parseJson} from '../json.ts'
import type {World} from '../World.ts'
import {chosenMetadata, describe, readMediaType, refuse} from './fileResponses.ts'
import {storeFile} from './storedFiles.ts'

/** Asked again when all is there: between the first piece and the last, people lose rights. */
type MayStore = () => boolean

type Upload = {
  bucket: string
  chunks: Buffer[]
  metadata: Record<string, unknown>
  mayStore: MayStore
  name: string
  ownerId: string
  size: number
  /** Runs out when nobody goes on with it. */
  timer: NodeJS.Timeout
}

/** In bytes: ten minutes of video fit in. Files are held in memory. */
const largestUpload = 1024 ** 3

/** The app itself gives up after minutes; then the pieces would stay in memory for ever. */
const patience = HOUR

const forgetLater = (uploads: Map<string, unknown>, id: string) =>
  setTimeout(() => uploads.delete(id), patience).unref()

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
  const json: unknown = parseJson(body.subarray(head + 4, second).toString())
  const type = /content-type:\s*([^\r]+)/i.exec(body.subarray(second, dataHead).toString())
  const metadata: Record<string, unknown> = isRecord(json) ? json : {}
  metadata.contentType ??= type?.[1]
  return {bytes: body.subarray(dataHead + 4, end), metadata}
}

/** Takes files in, small ones at once and others in pieces that may come after a pause. */
export function createUploads(world: World) {
  const running = new Map<string, Upload>()
  // Whoever lost the last answer asks again.
  const finished = new Map<string, {file: object; size: number}>()

  const store = ({bucket, chunks, metadata, name, ownerId}: Omit<Upload, 'timer'>) => {
    const file = storeFile(world, {
      bucket,
      bytes: Buffer.concat(chunks),
      contentType: readMediaType(metadata.contentType),
      extra: chosenMetadata(metadata),
      name,
      ownerId,
    })
    return describe(file)
  }

  const answer = (exchange: Exchange, status: 'active' | 'final', size: number, body: object) => {
    exchange.response.setHeader('X-Goog-Upload-Size-Received', String(size))
    exchange.response.setHeader('X-Goog-Upload-Status', status)
    return sendJson(exchange, body)
  }

  return {
    continueUpload: async (exchange: Exchange, id: string) => {
      const {request} = exchange
      const done = finished.get(id)
      if (done) return answer(exchange, 'final', done.size, done.file)
      const upload = running.get(id)
      if (!upload) return refuse(exchange, 404)
      upload.timer.refresh()
      const command = String(request.headers['x-goog-upload-command'] ?? '')
      if (command.includes('cancel')) {
        running.delete(id)
        return sendJson(exchange, {})
      }
      if (command.includes('upload')) {
        const offset = Number(request.headers['x-goog-upload-offset'] ?? 0)
        if (offset !== upload.size) return refuse(exchange, 400)
        const bytes = await readBytes(request, largestUpload - upload.size)
        upload.chunks.push(bytes)
        upload.size += bytes.length
      }
      if (!command.includes('finalize')) return answer(exchange, 'active', upload.size, {})
      running.delete(id)
      if (!upload.mayStore()) return refuse(exchange, 403)
      const file = store(upload)
      finished.set(id, {file, size: upload.size})
      forgetLater(finished, id)
      return answer(exchange, 'final', upload.size, file)
    },

    startUpload: async (
      exchange: Exchange,
      {bucket, mayStore, name, ownerId}: Pick<Upload, 'bucket' | 'mayStore' | 'name' | 'ownerId'>,
    ) => {
      const {origin, request, response} = exchange
      if (!mayStore()) return refuse(exchange, 403)
      if (request.headers['x-goog-upload-protocol'] === 'multipart') {
        const contentType = request.headers['content-type'] ?? ''
        const {bytes, metadata} = splitParts(await readBytes(request, largestUpload), contentType)
        const size = bytes.length
        const upload = {bucket, chunks: [bytes], mayStore, metadata, name, ownerId, size}
        return mayStore() ? sendJson(exchange, store(upload)) : refuse(exchange, 403)
      }
      if (Number(request.headers['x-goog-upload-header-content-length']) > largestUpload) {
        throw new TooLargeError('The file is too large')
      }
      const metadata = await readJson(request)
      const id = newId(32)
      running.set(id, {
        bucket,
        chunks: [],
        mayStore,
        metadata: isRecord(metadata) ? metadata : {},
        name,
        ownerId,
        size: 0,
        timer: forgetLater(running, id),
      })
      response.setHeader('X-Goog-Upload-Status', 'active')
      response.setHeader('X-Goog-Upload-URL', `${origin}/v0/b/${bucket}/o?upload_id=${id}`)
      return sendJson(exchange, {})
    },
  }
}
