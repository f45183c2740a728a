import type {IncomingMessage} from 'node:http'
import type {Duplex} from 'node:stream'
import {WebSocketServer} from 'ws'
import {isAllowed} from '../accessRules.ts'
import {findStoredResponse, storeResponse} from '../storedResponses.ts'
import {newId} from '../ids.ts'
import type {World} from '../World.ts'
import {ChangedPaths} from './ChangedPlaces.ts'
import {Connection, maxMessageLength} from './connection.ts'
import type {Path} from './Database.ts'

/** All records by which the access rules decide who may read something. */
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

/** Whoever no longer pays is shut out as well. */
const accessSubscriptionLists = new Set(['groupSettings', 'membershipStatus'])

const changesAccess = ([area, branch, list]: Path) =>
  area === undefined ||
  accessAreas.has(area) ||
  (area === 'stripe' && branch === 'subscriptions' && (!list || accessSubscriptionLists.has(list)))

/** The database's side of the real client's protocol, over WebSocket. */
export function createDatabaseServer(world: World) {
  const sockets = new WebSocketServer({noServer: true, maxPayload: maxMessageLength})
  const connections = new Map<string, {connection: Connection; disconnect: () => void}>()

  let changed: ChangedPaths | null = null
  let isAccessChanged = false

  /** Whoever can't be told begins anew, and nobody else notices. */
  const notifyAll = (tell: (connection: Connection) => void) => {
    for (const {connection, disconnect: hangUp} of connections.values()) {
      try {
        tell(connection)
      } catch (error) {
        console.error('Telling a client of changes failed', error)
        hangUp()
      }
    }
  }
  const recheckAll = () => notifyAll(connection => connection.recheck())
  const publishAll = () => {
    const places = changed
    if (!places) return
    changed = null
    // Whoever has just left a group, a chat or an event, or lost a role, hears no more of it.
    if (isAccessChanged) recheckAll()
    isAccessChanged = false
    notifyAll(connection => connection.publish(places))
  }
  world.database.onChange(paths => {
    // What is done for thousands takes thousands of writes: clients hear of all that was done in one go.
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
      // A client that comes back names its old session, whose line may still look alive.
      connections.get(new URLSearchParams(parameters).get('ls') ?? '')?.disconnect()
      const session = newId(24)
      const connection = new Connection(socket, {
        database: world.database,
        isAllowed: (operation, path, person, value, query) => {
          const isGone =
            person !== null &&
            (!world.accounts.get(person.userId) || world.accounts.isSignedOut(person))
          return isAllowed(world, operation, path, isGone ? null : person, value, query)
        },
        print: world.print,
        findPerson: token => world.accounts.findPerson(token),
        isSignedOut: person => world.accounts.isSignedOut(person),
        runOnce: (person, requestId, write) =>
          world.journal.runTransaction(() => {
            const name = person && requestId ? `${person.userId}/${requestId}` : ''
            if (name && findStoredResponse(world, name)) return
            if (write() && name) storeResponse(world, name, {answer: null})
          }),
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
    for (const {disconnect: hangUp} of connections.values()) hangUp()
    sockets.close()
  }
  return {accept, stop}
}
