import type {IncomingMessage, ServerResponse} from 'node:http'
import {InvalidValueError} from './database/values.ts'
import {FunctionError} from './FunctionError.ts'
import {parseJson} from './json.ts'

export type Exchange = {
  /** scheme and host that the client used */
  origin: string
  /** path without the query, still encoded */
  path: string
  request: IncomingMessage
  response: ServerResponse
  url: URL
}

/** Handles a request, or returns false to pass it to the next handler. */
export type Handler = (exchange: Exchange) => Promise<boolean> | boolean

export class BadRequestError extends Error {}
export class TooLargeError extends BadRequestError {}

const maxTextLength = 16 * 1024 * 1024

export function toExchange(request: IncomingMessage, response: ServerResponse): Exchange {
  const host = `http://${request.headers.host}`
  const origin = URL.canParse(host) ? host : 'http://localhost'
  const address = URL.canParse(request.url ?? '', origin) ? (request.url ?? '') : '/invalid'
  const url = new URL(address, origin)
  return {origin, path: url.pathname, request, response, url}
}

export async function readBytes(request: IncomingMessage, largest: number): Promise<Buffer> {
  const tooLarge = new TooLargeError('The body is too large')
  // Rejects by the Content-Length header, if there is one, before reading the body.
  if (Number(request.headers['content-length']) > largest) throw tooLarge
  const chunks: Buffer[] = []
  let size = 0
  for await (const chunk of request) {
    size += chunk.length
    if (size > largest) throw tooLarge
    chunks.push(chunk)
  }
  return Buffer.concat(chunks)
}

export const readBody = async (request: IncomingMessage) =>
  (await readBytes(request, maxTextLength)).toString()

/** Ignores the content type: `navigator.sendBeacon` sends JSON as text when a page closes. */
export async function readJson(request: IncomingMessage): Promise<unknown> {
  const text = await readBody(request)
  if (text === '') return {}
  try {
    return parseJson(text)
  } catch {
    throw new BadRequestError('The body is not JSON')
  }
}

export function allowEveryOrigin({request, response}: Exchange) {
  response.setHeader('Access-Control-Allow-Origin', '*')
  response.setHeader(
    'Access-Control-Allow-Headers',
    request.headers['access-control-request-headers'] ?? '*',
  )
  response.setHeader('Access-Control-Allow-Methods', 'GET, POST, PUT, PATCH, DELETE')
  response.setHeader('Access-Control-Max-Age', '3600')
  response.setHeader(
    'Access-Control-Expose-Headers',
    'X-Goog-Upload-Status, X-Goog-Upload-URL, X-Goog-Upload-Size-Received',
  )
}

export function sendJson({response}: Exchange, value: unknown, status = 200) {
  response.writeHead(status, {'Content-Type': 'application/json; charset=utf-8'})
  response.end(JSON.stringify(value))
  return true
}

/** Escapes a text for use between tags and in quoted attributes. */
export const escapeHtml = (text: string) =>
  text.replace(/[&<>"]/g, sign => `&#${sign.charCodeAt(0)};`)

/** `word-break: auto-phrase` breaks Japanese lines between words. */
const page = (content: string) =>
  `<!doctype html><html lang="${/[\u3040-\u30ff]/.test(content) ? 'ja' : 'en'}"><meta name="viewport" content="width=device-width"><title>Zorvi</title><div style="font:18px sans-serif;margin:20vh auto;max-width:24em;padding:0 1em;text-align:center;text-wrap:pretty;word-break:auto-phrase">${content}</div>`

const sendHtml = ({response}: Exchange, content: string, status: number) => {
  response.writeHead(status, {'Content-Type': 'text/html; charset=utf-8'})
  response.end(page(content))
  return true
}

export const sendPage = (exchange: Exchange, text: string, status = 200) =>
  sendHtml(exchange, `<p>${escapeHtml(text)}</p>`, status)

/** Acts only when the user presses the button: mail programs fetch links to check them. */
export const sendConfirmationPage = (
  exchange: Exchange,
  {button, field, text}: {button: string; field?: {label: string; name: string}; text: string},
) =>
  sendHtml(
    exchange,
    `<form method="post"><p>${escapeHtml(text)}</p>${
      field
        ? `<p><label>${escapeHtml(field.label)}<br><input autocomplete="new-password" autofocus minlength="6" name="${field.name}" required style="font:inherit;padding:.5em" type="password"></label></p>`
        : ''
    }<button style="background:#7237ff;border:0;border-radius:2em;color:#fff;font:inherit;padding:.7em 2em">${escapeHtml(button)}</button></form>`,
    200,
  )

export function redirect({response}: Exchange, target: string) {
  response.writeHead(302, {Location: target})
  response.end()
  return true
}

/** Responds to an error that no handler caught. */
export function sendError(exchange: Exchange, error: unknown) {
  const {path, request, response} = exchange
  // The client has aborted the request.
  if (request.errored) return
  if (error instanceof FunctionError && !response.headersSent) {
    const {status} = error.toJSON()
    // Firebase clients read the name from different fields.
    sendJson(exchange, {error: {code: error.httpStatus, message: status, status}}, error.httpStatus)
    return
  }
  // A URL can also contain an invalid database key or a malformed escape sequence.
  const malformed = [BadRequestError, InvalidValueError, SyntaxError, URIError]
  const isMalformed = malformed.some(type => error instanceof type)
  if (!isMalformed) console.error(`${request.method} ${path} failed`, error)
  if (response.headersSent) response.destroy()
  else if (isMalformed) {
    const isTooLarge = error instanceof TooLargeError
    const [code, message] = isTooLarge ? [413, 'Too large'] : [400, 'Bad request']
    sendJson(exchange, {error: {code, message, status: 'INVALID_ARGUMENT'}}, code)
  } else sendJson(exchange, {error: {code: 500, message: 'Failed', status: 'INTERNAL'}}, 500)
}
