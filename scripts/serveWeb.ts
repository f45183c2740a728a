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

/** Serves an exported web app. Paths without a file return index.html, since the app does the routing. */
export const serveWeb = async (folder: string, port = 0) => {
  const server = createServer((request, response) => {
    const path = pathOf(request.url)
    const file = join(folder, path)
    const isFile = existsSync(file) && statSync(file).isFile()
    const shown = isFile ? file : join(folder, 'index.html')
    response.setHeader('Content-Type', types[extname(shown)] ?? 'application/octet-stream')
    // File names contain a hash, so browsers can cache them permanently, including compiled code.
    if (path.startsWith('/_expo/static/')) {
      response.setHeader('Cache-Control', 'public, max-age=31536000, immutable')
    }
    createReadStream(shown).pipe(response)
  })
  await new Promise<void>(resolve => server.listen(port, '127.0.0.1', resolve))
  const address = server.address() as AddressInfo
  return {address: `http://localhost:${address.port}`, stop: () => server.close()}
}
