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

/** The file that an address names, or the first page for one that can't be read. */
const pathOf = (address = '/') => {
  try {
    return normalize(decodeURIComponent(new URL(address, 'http://x').pathname))
  } catch {
    return '/'
  }
}

/** Serves an exported page; every path that is no file belongs to the app. */
export const serveWeb = async (folder: string, port = 0) => {
  const server = createServer((request, response) => {
    const path = pathOf(request.url)
    const file = join(folder, path)
    const isFile = existsSync(file) && statSync(file).isFile()
    const shown = isFile ? file : join(folder, 'index.html')
    response.setHeader('Content-Type', types[extname(shown)] ?? 'application/octet-stream')
    // Their names change with what is in them, so browsers keep them, compiled.
    if (path.startsWith('/_expo/static/')) {
      response.setHeader('Cache-Control', 'public, max-age=31536000, immutable')
    }
    createReadStream(shown).pipe(response)
  })
  await new Promise<void>(resolve => server.listen(port, '127.0.0.1', resolve))
  const address = server.address() as AddressInfo
  return {address: `http://localhost:${address.port}`, stop: () => server.close()}
}
