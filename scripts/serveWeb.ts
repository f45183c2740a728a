import {createReadStream, existsSync, statSync} from 'node:fs'
import {createServer} from 'node:http'
import type {AddressInfo} from 'node:net'
import {extname, join, normalize} from 'node:path'

const types: Record<string, string> = {
  '.css': 'text/css',
  '.html': 'text/html; charset=utf-8',
  '.ico': 'image/x-icon',
  '.js': 'text/javascript',
  '.json': 'application/json',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.ttf': 'font/ttf',
  '.woff2': 'font/woff2',
}

/** The path of a URL, or "/" if it is invalid. */
const pathOf = (address = '/') => {
  try {
    return normalize(decodeURIComponent(new URL(address, 'http://x').pathname))
  } catch {
    return '/'
  }
}

/** Whether the file's name contains a hash: browsers can cache it permanently, including compiled code. */
const isHashed = (path: string) => path.startsWith('/_expo/static/') || path.startsWith('/assets/')

/**
 * Serves an exported web app as its host should: see "Web app" in packages/app/STORES.md. Paths without a file
 * return index.html, since the app does the routing.
 */
export const serveWeb = async (folder: string, port = 0) => {
  const server = createServer((request, response) => {
    const path = pathOf(request.url)
    const file = join(folder, path)
    const isFile = existsSync(file) && statSync(file).isFile()
    if (!isFile && isHashed(path)) {
      response.writeHead(404).end()
      return
    }
    const shown = isFile ? file : join(folder, 'index.html')
    response.setHeader('Content-Type', types[extname(shown)] ?? 'application/octet-stream')
    response.setHeader(
      'Cache-Control',
      isHashed(path) ? 'public, max-age=31536000, immutable' : 'no-cache',
    )
    createReadStream(shown).pipe(response)
  })
  await new Promise<void>(resolve => server.listen(port, '127.0.0.1', resolve))
  const address = server.address() as AddressInfo
  return {address: `http://localhost:${address.port}`, stop: () => server.close()}
}
