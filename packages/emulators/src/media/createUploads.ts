import {maxUploadBytes} from '../../../components/src/model/media/upload/uploadLimit.ts'
import {isRecord} from '../checks.ts'
import {HOUR} from '../durations.ts'
import {BadRequestError, readBytes, readJson, sendJson, TooLargeError} from '../http.ts'
import type {Exchange} from '../http.ts'
import {newId} from '../ids.ts'
import {parseJson} from '../json.ts'
import type {World} from '../World.ts'
import {pickClientMetadata, describeFile, readMediaType, sendError} from './fileResponses.ts'
import {storeFile} from './storedFiles.ts'

/** Checked at the start and at the end of an upload, because the user may lose the right in between. */
type MayStore = () => boolean

type Upload = {
  bucket: string
  chunks: Buffer[]
  metadata: Record<string, unknown>
  mayStore: MayStore
  name: string
  ownerId: string
  size: number
  /** Deletes the upload if no more data arrives. */
  timer: NodeJS.Timeout
}

/** Deletes abandoned uploads, whose chunks would otherwise stay in memory. */
const uploadTimeout = HOUR

const deleteAfterTimeout = (uploads: Map<string, unknown>, id: string) =>
  setTimeout(() => uploads.delete(id), uploadTimeout).unref()

/** Splits a multipart upload into its metadata and the unchanged bytes of the file. */
function splitParts(body: Buffer, contentType: string) {
  const boundary = /boundary=(?:"([^"]+)"|([^;]+))/.exec(contentType)
  const line = `--${boundary?.[1] ?? boundary?.[2] ?? ''}`
  const second = body.indexOf(`\r\n${line}`, line.length)
  const end = body.lastIndexOf(`\r\n${line}--`)
  const head = body.indexOf('\r\n\r\n')
  const dataHead = body.indexOf('\r\n\r\n', second)
  if (!boundary || second < 0 || end < dataHead || head < 0 || dataHead < 0) {
    throw new BadRequestError('The upload must have two parts')
  }
  const json: unknown = parseJson(body.subarray(head + 4, second).toString())
  const type = /content-type:\s*([^\r]+)/i.exec(body.subarray(second, dataHead).toString())
  const metadata: Record<string, unknown> = isRecord(json) ? json : {}
  metadata.contentType ??= type?.[1]
  return {bytes: body.subarray(dataHead + 4, end), metadata}
}

/** Handles uploads in a single request, and resumable ones in several. */
export function createUploads(world: World) {
  const activeUploads = new Map<string, Upload>()
  // Responses for clients that retry the last request because its response was lost.
  const finishedUploads = new Map<string, {file: object; size: number}>()

  const store = ({bucket, chunks, metadata, name, ownerId}: Omit<Upload, 'timer'>) => {
    const file = storeFile(world, {
      bucket,
      bytes: Buffer.concat(chunks),
      contentType: readMediaType(metadata.contentType),
      extra: pickClientMetadata(metadata),
      name,
      ownerId,
    })
    return describeFile(file)
  }

  const sendStatus = (
    exchange: Exchange,
    status: 'active' | 'final',
    size: number,
    body: object,
  ) => {
    exchange.response.setHeader('X-Goog-Upload-Size-Received', String(size))
    exchange.response.setHeader('X-Goog-Upload-Status', status)
    return sendJson(exchange, body)
  }

  return {
    continueUpload: async (exchange: Exchange, id: string) => {
      const {request} = exchange
      const finishedUpload = finishedUploads.get(id)
      if (finishedUpload)
        return sendStatus(exchange, 'final', finishedUpload.size, finishedUpload.file)
      const upload = activeUploads.get(id)
      if (!upload) return sendError(exchange, 404)
      upload.timer.refresh()
      const command = String(request.headers['x-goog-upload-command'] ?? '')
      if (command.includes('cancel')) {
        activeUploads.delete(id)
        return sendJson(exchange, {})
      }
      if (command.includes('upload')) {
        const offset = Number(request.headers['x-goog-upload-offset'] ?? 0)
        if (offset !== upload.size) return sendError(exchange, 400)
        const bytes = await readBytes(request, maxUploadBytes - upload.size)
        upload.chunks.push(bytes)
        upload.size += bytes.length
      }
      if (!command.includes('finalize')) return sendStatus(exchange, 'active', upload.size, {})
      activeUploads.delete(id)
      if (!upload.mayStore()) return sendError(exchange, 403)
      const file = store(upload)
      finishedUploads.set(id, {file, size: upload.size})
      deleteAfterTimeout(finishedUploads, id)
      return sendStatus(exchange, 'final', upload.size, file)
    },

    startUpload: async (
      exchange: Exchange,
      {bucket, mayStore, name, ownerId}: Pick<Upload, 'bucket' | 'mayStore' | 'name' | 'ownerId'>,
    ) => {
      const {origin, request, response} = exchange
      if (!mayStore()) return sendError(exchange, 403)
      if (request.headers['x-goog-upload-protocol'] === 'multipart') {
        const contentType = request.headers['content-type'] ?? ''
        const {bytes, metadata} = splitParts(await readBytes(request, maxUploadBytes), contentType)
        const size = bytes.length
        const upload = {bucket, chunks: [bytes], mayStore, metadata, name, ownerId, size}
        return mayStore() ? sendJson(exchange, store(upload)) : sendError(exchange, 403)
      }
      if (Number(request.headers['x-goog-upload-header-content-length']) > maxUploadBytes) {
        throw new TooLargeError('The file is too large')
      }
      const metadata = await readJson(request)
      const id = newId(32)
      activeUploads.set(id, {
        bucket,
        chunks: [],
        mayStore,
        metadata: isRecord(metadata) ? metadata : {},
        name,
        ownerId,
        size: 0,
        timer: deleteAfterTimeout(activeUploads, id),
      })
      response.setHeader('X-Goog-Upload-Status', 'active')
      response.setHeader('X-Goog-Upload-URL', `${origin}/v0/b/${bucket}/o?upload_id=${id}`)
      return sendJson(exchange, {})
    },
  }
}
