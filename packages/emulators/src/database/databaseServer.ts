import type {IncomingMessage} from 'node:http'
import type {Duplex} from 'node:stream'
import {WebSocketServer} from 'ws'
import {isAllowed} from '../accessRules.ts'
import {findStoredResponse, storeResponse} from '../storedResponses.ts'
import {newId} from '../ids.ts'
import type {World} from '../World.ts'
import {ChangedPaths} from './ChangedPaths.ts'
import {Connection, maxMessageLength} from './connection.ts'
import type {Path} from './Database.ts'

/** The areas whose records the access rules read. */
const accessAreas = new Set([
  'chatMembers',
  'communityBans',
  'communityMembers',
  'communityProspects',
  'communityRoleMembers',
  'communityRoles',
  'documents',
  'eventAttendance',
  'events',
  'threads',
  'userBlocks',
])

/** Below `stripe/subscriptions`: users lose access when they stop paying. */
const accessSubscriptionLists = new Set(['groupSettings', 'membershipStatus'])

const changesAccess = ([area, branch, list]: Path) =>
  area === undefined ||
  accessAreas.has(area) ||
  (area === 'stripe' && branch === 'subscriptions' && (!list || accessSubscriptionLists.has(list)))

/** Implements the WebSocket protocol of the Firebase Realtime Database. */
export function createDatabaseServer(world: World) {
  const sockets = new WebSocketServer({noServer: true, maxPayload: maxMessageLength})
  const connections = new Map<string, {connection: Connection; disconnect: () => void}>()

  let changed: ChangedPaths | null = null
  let isAccessChanged = false

  /** Disconnects a client for which `notify` fails: it then connects again and reloads its data. */
  const notifyAll = (notify: (connection: Connection) => void) => {
    for (const {connection, disconnect} of connections.values()) {
      try {
        notify(connection)
      } catch (error) {
        console.error('Sending changes to a client failed', error)
        disconnect()
      }
    }
  }
  const recheckAll = () => notifyAll(connection => connection.recheckAccess())
  const publishAll = () => {
    const changedPaths = changed
    if (!changedPaths) return
    changed = null
    // Users who have lost access must not receive these changes.
    if (isAccessChanged) recheckAll()
    isAccessChanged = false
    notifyAll(connection => connection.publish(changedPaths))
  }
  world.database.onChange(paths => {
    // Sends all changes of a synchronous operation at once: one for all members can take thousands of writes.
    if (!changed) queueMicrotask(publishAll)
    changed ??= new ChangedPaths()
    changed.add(paths)
    isAccessChanged ||= paths.some(changesAccess)
  })
  world.onRightsChanged(recheckAll)

  const accept = (request: IncomingMessage, stream: Duplex, head: Buffer) => {
    const [path, parameters] = (request.url ?? '').split('?')
    if (path !== '/.ws') {
      stream.destroy()
      return
    }
    sockets.handleUpgrade(request, stream, head, socket => {
      // A reconnecting client names its last session, whose connection may not have timed out yet.
      connections.get(new URLSearchParams(parameters).get('ls') ?? '')?.disconnect()
      const session = newId(24)
      const connection = new Connection(socket, {
        database: world.database,
        isAllowed: (operation, path, person, value, query) => {
          const isSignedOut =
            person !== null &&
            (!world.accounts.get(person.userId) || world.accounts.isSignedOut(person))
          return isAllowed(world, operation, path, isSignedOut ? null : person, value, query)
        },
        print: world.print,
        findPerson: token => world.accounts.findPerson(token),
        isSignedOut: person => world.accounts.isSignedOut(person),
        runOnce: (person, requestId, write) =>
          world.journal.runTransaction(() => {
            const name = person && requestId ? `${person.userId}/${requestId}` : ''
            if (name && findStoredResponse(world, name)) return
            if (write() && name) storeResponse(world, name, {answer: null})
          }, person?.userId),
        publishAll,
      })
      const end = () => {
        if (connections.delete(session)) connection.close()
      }
      connections.set(session, {
        connection,
        disconnect: () => {
          end()
          socket.terminate()
        },
      })
      socket.on('message', data => connection.receive(String(data)))
      socket.on('close', end)
      socket.on('error', end)
      connection.sendHandshake(session, request.headers.host ?? 'localhost')
    })
  }

  const stop = () => {
    for (const {disconnect} of connections.values()) disconnect()
    sockets.close()
  }
  return {accept, stop}
}
