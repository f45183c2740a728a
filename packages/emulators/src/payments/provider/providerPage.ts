/*
 * Wraps content in a small HTML page in the device's language and sends it with status 200.
 */
import {escapeHtml} from '../../http.ts'
import type {Exchange} from '../../http.ts'
import {inDeviceLanguage} from '../../records/readerLanguage.ts'

const css =
  'body{font:18px sans-serif;margin:12vh auto;max-width:22em;padding:0 16px;text-align:center}button,input,select{font:inherit;margin:8px;max-width:100%;padding:12px}label{display:block}'

/** Sends an HTML page of the fake provider. */
export function sendProviderPage(exchange: Exchange, title: string, content: string) {
  // The title is escaped, but `content` is inserted as it stands, so callers must pass finished
  // HTML.
  const {response} = exchange
  response.writeHead(200, {'Content-Type': 'text/html; charset=utf-8'})
  response.end(
    `<!doctype html><html lang="${inDeviceLanguage(exchange, ['en', 'ja'])}"><meta name="viewport" content="width=device-width"><title>${escapeHtml(title)}</title><style>${css}</style>${content}`,
  )
  // Lets a handler return this call's result to say that it has answered.
  return true
}
