import type {Exchange} from '../http.ts'
import {resizePicture} from '../pictures.ts'
import type {StoredFile} from '../World.ts'

/** Parses the Range header: "bytes=5-9", "bytes=5-", or "bytes=-5" for the last five bytes. */
function readRange(header: string | undefined, size: number) {
  const [, first = '', last = ''] = /^bytes=(\d*)-(\d*)$/.exec(header ?? '') ?? []
  if (!first && !last) return null
  if (!first) return {end: size - 1, start: Math.max(0, size - Number(last))}
  return {end: last ? Math.min(Number(last), size - 1) : size - 1, start: Number(first)}
}

/** Supports range requests, which video players use for seeking. */
export function sendFile({request, response}: Exchange, file: StoredFile) {
  const {bytes, contentType, extra} = file
  const range = readRange(request.headers.range, bytes.length)
  const headers = {
    'Accept-Ranges': 'bytes',
    'Cache-Control': String(extra.cacheControl ?? 'no-cache'),
    'Content-Type': contentType,
    'X-Content-Type-Options': 'nosniff',
  }
  if (range && range.start > range.end) {
    response.writeHead(416, {...headers, 'Content-Range': `bytes */${bytes.length}`}).end()
    return true
  }
  const part = range ? bytes.subarray(range.start, range.end + 1) : bytes
  response.writeHead(range ? 206 : 200, {
    ...headers,
    'Content-Length': part.length,
    ...(range && {'Content-Range': `bytes ${range.start}-${range.end}/${bytes.length}`}),
  })
  response.end(request.method === 'HEAD' ? undefined : part)
  return true
}

/** Types that can be resized. GIFs would lose their animation, and other types can't be read. */
const resizable = new Set(['image/jpeg', 'image/jpg', 'image/png', 'image/webp'])

/** Responds like an image CDN: returns the picture in the size and quality given by the URL. */
export async function sendResized(exchange: Exchange, file: StoredFile) {
  const readSize = (name: string) =>
    Math.round(Number(exchange.url.searchParams.get(name))) || undefined
  const size = {height: readSize('height'), quality: readSize('quality'), width: readSize('width')}
  if (!resizable.has(file.contentType)) return sendFile(exchange, file)
  const picture = await resizePicture(file.bytes, size).catch(() => null)
  return sendFile(exchange, {...file, ...picture})
}
