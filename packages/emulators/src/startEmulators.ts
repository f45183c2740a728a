import {once} from 'node:events'
import {createServer} from 'node:http'
import type {AddressInfo} from 'node:net'
import {runMigrations} from './migrations.ts'
import {answerSamplePages} from './content/webPages.ts'
import {createDatabaseServer} from './database/databaseServer.ts'
import {registerTriggers} from './triggers.ts'
import {FunctionError} from './FunctionError.ts'
import {runFunction} from './functions/functionsServer.ts'
import {createGifHandler} from './gifs.ts'
import {allowEveryOrigin, readJson, sendError, sendJson, sendPage, toExchange} from './http.ts'
import type {Exchange, Handler} from './http.ts'
import {createMailchimpHandler} from './mailing/mailchimpHandler.ts'
import {createStorageHandler} from './media/storageHandler.ts'
import {createPushServer} from './notifications/pushServer.ts'
import {createInvoiceHandler} from './payments/invoices.ts'
import {createPayoutReturnHandler} from './payments/payoutAccounts.ts'
import {createConnectHandler} from './payments/provider/connectHandler.ts'
import {createProviderHandler} from './payments/provider/providerHandler.ts'
import {runSchedule} from './schedule.ts'
import {createSignInHandler} from './signIn/signInHandler.ts'
import {createFakeServicesHandler} from './fakeServicesHandler.ts'
import {createLinkHostHandler} from './linkHostHandler.ts'
import {createTestHandler} from './testHandler.ts'
import {World} from './World.ts'
import {addSamples} from './samples/addSamples.ts'

const defaultPorts = {auth: 9099, database: 9000, functions: 5001, storage: 9199}

export type EmulatorOptions = {
  /** where data is stored between starts; without it, data is only in memory */
  dataFolder?: string
  /** adds the first records to an empty world */
  fill?: (world: World) => void
  /** "0.0.0.0" also accepts connections from phones on the same network */
  host?: string
  /** the HMAC key that recognizes deleted users who come back */
  personKey?: string
  /** added to each default port; "any" uses free ports */
  portOffset?: number | 'any'
  print?: (line: string) => void
  projectId?: string
  /** the host name that the app uses */
  publicHost?: string
}

const functionPath = /^\/[^/]+\/[^/]+\/([\w-]+)$/

/** Links in e-mails open the web app's last origin, so foreign origins must not be stored. */
const isLocalPage = ({origin}: World, page: string) =>
  URL.canParse(page) &&
  ['127.0.0.1', 'localhost', new URL(origin).hostname].includes(new URL(page).hostname)

const createFunctionsHandler =
  (world: World): Handler =>
  async exchange => {
    const {path, request} = exchange
    const name = functionPath.exec(path)?.[1]
    if (!name || request.method !== 'POST') return false
    const pageOrigin = request.headers.origin ?? ''
    if (isLocalPage(world, pageOrigin)) world.pageOrigin = pageOrigin
    try {
      const token = (request.headers.authorization ?? '').replace(/^Bearer /, '')
      const person = token === '' ? null : world.accounts.findPerson(token)
      // The client repeats the call if it didn't receive the first response.
      const deletedUser = name === 'user-deleteAccount' && world.accounts.readIdToken(token)
      if (deletedUser && !world.accounts.get(deletedUser.userId))
        return sendJson(exchange, {result: null})
      if (token !== '' && !person) throw new FunctionError('unauthenticated', 'Invalid ID token')
      const body = await readJson(request)
      const services = {address: request.socket.remoteAddress, person, world}
      return sendJson(exchange, {result: await runFunction(name, body, services)})
    } catch (error) {
      if (!(error instanceof FunctionError)) throw error
      return sendJson(exchange, {error}, error.httpStatus)
    }
  }

export async function startEmulators({
  dataFolder,
  fill = addSamples,
  host = '127.0.0.1',
  personKey,
  portOffset = 0,
  print = () => {},
  projectId = 'demo-zorvi',
  publicHost = 'localhost',
}: EmulatorOptions = {}) {
  const world = new World({personKey, print, projectId})
  registerTriggers(world)
  const {promise: isReady, resolve: open} = Promise.withResolvers<void>()

  const database = createDatabaseServer(world)
  const pushes = createPushServer(world)
  const handlers = [
    createSignInHandler(world),
    createStorageHandler(world),
    createProviderHandler(world),
    createConnectHandler(world),
    createPayoutReturnHandler(world),
    createInvoiceHandler(world),
    createGifHandler(world),
    createMailchimpHandler(world),
    answerSamplePages,
    createFakeServicesHandler(world),
    createLinkHostHandler(world),
    createTestHandler(world),
    createFunctionsHandler(world),
  ]

  const answer = async (exchange: Exchange) => {
    await isReady
    allowEveryOrigin(exchange)
    if (exchange.request.method === 'OPTIONS') {
      exchange.response.writeHead(204).end()
      return
    }
    for (const handle of handlers) {
      if (await handle(exchange)) return
    }
    if (exchange.path === '/') {
      sendPage(exchange, 'The local back end is running.')
      return
    }
    sendJson(exchange, {error: {code: 404, message: 'Not found', status: 'NOT_FOUND'}}, 404)
  }

  const servers = Object.entries(defaultPorts).map(([name, usualPort]) => {
    const port = portOffset === 'any' ? 0 : usualPort + portOffset
    const server = createServer((request, response) => {
      const exchange = toExchange(request, response)
      answer(exchange).catch(error => sendError(exchange, error))
    })
    server.on('upgrade', (request, stream, head) => {
      const socketServer = request.url?.startsWith('/push/') ? pushes : database
      // The client can disconnect before the back end is ready.
      stream.on('error', () => stream.destroy())
      isReady.then(() => socketServer.accept(request, stream, head)).catch(() => stream.destroy())
    })
    return {name, port, server}
  })
  const closeServers = () =>
    Promise.all(
      servers.map(({server}) => {
        server.closeAllConnections()
        return new Promise(resolve => server.close(resolve))
      }),
    )
  const listening = await Promise.allSettled(
    servers.map(async ({port, server}) => {
      server.listen(port, host)
      await once(server, 'listening')
    }),
  )
  const failed = listening.find(({status}) => status === 'rejected')
  if (failed?.status === 'rejected') {
    await closeServers()
    throw failed.reason
  }

  const ports = Object.fromEntries(
    servers.map(({name, server}) => [name, (server.address() as AddressInfo).port]),
  ) as typeof defaultPorts
  world.origin = `http://${publicHost}:${ports.functions}`
  world.storageOrigin = `http://${publicHost}:${ports.storage}`
  let close = () => {}
  if (dataFolder) {
    // Imported on demand: most tests have no data folder.
    const {openDataFolder} = await import('./persistence/openDataFolder.ts')
    try {
      const folder = openDataFolder(dataFolder, world, fill)
      close = folder.close
      if (folder.isRestored) runMigrations(world)
    } catch (error) {
      await closeServers()
      throw error
    }
  } else fill(world)
  const stopSchedule = runSchedule(world)
  open()

  const stop = async () => {
    stopSchedule()
    database.stop()
    pushes.stop()
    await closeServers()
    close()
  }
  return {ports, stop, world}
}
