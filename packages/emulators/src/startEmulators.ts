import {createServer} from 'node:http'
import type {AddressInfo} from 'node:net'
import {createDatabaseServer} from './database/databaseServer.ts'
import {FunctionError} from './functions/FunctionError.ts'
import {runFunction} from './functions/functionsServer.ts'
import {allowEveryOrigin, BadRequestError, readJson, sendJson, sendPage} from './http.ts'
import type {Exchange, Handler} from './http.ts'
import {followUpWrites} from './records/followUps.ts'
import {createSignInHandler} from './signIn/signInHandler.ts'
import {createSnapshotFolder} from './snapshot.ts'
import {createStandInsHandler} from './standInsHandler.ts'
import {createStorageHandler} from './storageHandler.ts'
import {createTestHandler} from './testHandler.ts'
import {World} from './World.ts'
import {fillWorld} from './world/fillWorld.ts'

export const usualPorts = {auth: 9099, database: 9000, functions: 5001, storage: 9199}

export type EmulatorOptions = {
  /** where the world is kept between starts; without it, in memory */
  dataFolder?: string
  /** "0.0.0.0" opens it to a phone on the same network */
  host?: string
  /** added to each usual port; "any" takes free ones */
  portOffset?: number | 'any'
  print?: (line: string) => void
  projectId?: string
  /** the name under which the app reaches it */
  publicHost?: string
}

const functionPath = /^\/[^/]+\/[^/]+\/([\w-]+)$/

const createFunctionsHandler =
  (world: World): Handler =>
  async exchange => {
    const {origin, path, request} = exchange
    const name = functionPath.exec(path)?.[1]
    if (!name || request.method !== 'POST') return false
    try {
      const token = (request.headers.authorization ?? '').replace(/^Bearer /, '')
      const person = token === '' ? null : world.accounts.readIdToken(token)
      if (token !== '' && !person) throw new FunctionError('unauthenticated', 'Invalid ID token')
      const body = await readJson(request)
      return sendJson(exchange, {result: await runFunction(name, body, {origin, person, world})})
    } catch (error) {
      if (!(error instanceof FunctionError)) throw error
      return sendJson(exchange, {error}, error.httpStatus)
    }
  }

export async function startEmulators({
  dataFolder,
  host = '127.0.0.1',
  portOffset = 0,
  print = () => {},
  projectId = 'demo-zorvi',
  publicHost = 'localhost',
}: EmulatorOptions = {}) {
  const world = new World({print, projectId})
  const snapshot = dataFolder ? createSnapshotFolder(dataFolder, world) : null
  const isRestored = snapshot?.load() ?? false
  followUpWrites(world)
  snapshot?.follow()

  const database = createDatabaseServer(world)
  const handlers = [
    createSignInHandler(world),
    createStorageHandler(world),
    createStandInsHandler(world),
    createTestHandler(world),
    createFunctionsHandler(world),
  ]

  const answer = async (exchange: Exchange) => {
    allowEveryOrigin(exchange)
    if (exchange.request.method === 'OPTIONS') {
      exchange.response.writeHead(204).end()
      return
    }
    if (exchange.path === '/') {
      sendPage(exchange, 'The local back end is running.')
      return
    }
    for (const handle of handlers) {
      if (await handle(exchange)) return
    }
    sendJson(exchange, {error: {code: 404, message: 'Not found', status: 'NOT_FOUND'}}, 404)
  }

  const servers = await Promise.all(
    Object.entries(usualPorts).map(async ([name, usualPort]) => {
      const server = createServer((request, response) => {
        const origin = `http://${request.headers.host ?? `localhost:${usualPort}`}`
        const isValid = URL.canParse(request.url ?? '/', origin)
        const url = new URL(isValid ? (request.url ?? '/') : '/invalid', origin)
        const exchange = {origin, path: url.pathname, request, response, url}
        answer(exchange).catch((error: unknown) => {
          const isOurs = !(error instanceof BadRequestError || error instanceof URIError)
          if (isOurs) console.error(`${request.method} ${url.pathname} failed`, error)
          const status = isOurs ? 500 : 400
          const message = isOurs ? 'Internal error' : 'Bad request'
          if (response.headersSent) response.destroy()
          else {
            const name = isOurs ? 'INTERNAL' : 'INVALID_ARGUMENT'
            sendJson(exchange, {error: {code: status, message, status: name}}, status)
          }
        })
      })
      server.on('upgrade', database.accept)
      await new Promise<void>((resolve, reject) => {
        server.once('error', reject)
        server.listen(portOffset === 'any' ? 0 : usualPort + portOffset, host, resolve)
      })
      const {port} = server.address() as AddressInfo
      return {name, port, server}
    }),
  )

  const ports = Object.fromEntries(servers.map(({name, port}) => [name, port])) as typeof usualPorts
  world.imageOrigin = `http://${publicHost}:${ports.storage}`
  if (!isRestored) fillWorld(world)

  const stop = async () => {
    database.stop()
    // Nothing is answered between this and the end of all connections.
    snapshot?.save()
    await Promise.all(
      servers.map(({server}) => {
        server.closeAllConnections()
        return new Promise(resolve => server.close(resolve))
      }),
    )
  }
  return {ports, stop, world}
}
