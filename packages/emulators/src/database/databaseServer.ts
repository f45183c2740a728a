import type {IncomingMessage} from 'node:http'
import type {Duplex} from 'node:stream'
import {WebSocketServer} from 'ws'
import {isAllowed} from '../accessRules.ts'
import {findStoredResponse, storeResponse} from '../storedResponses.ts'
import {newId} from '../ids.ts'
import type {World} from '../World.ts'
import {ChangedPlaces} from './ChangedPlaces.ts'
import {Connection, longestMessage} from './connection.ts'
import type {Path} from './Database.ts'

/** All records by which the access rules decide who may read something. */
const areasOfRights = new Set([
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
const listsOfRights = new Set(['groupSettings', 'membershipStatus'])

const changesRights = ([area, branch, list]: Path) =>
  area === undefined ||
  areasOfRights.has(area) ||
  (area === 'stripe' && branch === 'subscriptions' && (!list || listsOfRights.has(list)))

/** The database's side of the real client's protocol, over WebSocket. */
export function createDatabaseServer(world: World) {
  const sockets = new WebSocketServer({noServer: true, maxPayload: longestMessage})
  const connections = new Map<string, {connection: Connection; hangUp: () => void}>()

  let changed: ChangedPlaces | null = null
  let areRightsChanged = false

  /** Whoever can't be told begins anew, and nobody else notices. */
  const tellAll = (tell: (connection: Connection) => void) => {
    for (const {connection, hangUp} of connections.values()) {
      try {
        tell(connection)
      } catch (error) {
        console.error('Telling a client of changes failed', error)
        hangUp()
      }
    }
  }
  const recheckAll = () => tellAll(connection => connection.recheck())
  const publishAll = () => {
    const places = changed
    if (!places) return
    changed = null
    // Whoever has just left a group, a chat or an event, or lost a role, hears no more of it.
    if (areRightsChanged) recheckAll()
    areRightsChanged = false
    tellAll(connection => connection.publish(places))
  }
  world.database.onChange(paths => {
    // What is done for thousands takes thousands of writes: clients hear of all that was done in one go.
    if (!changed) queueMicrotask(publishAll)
    changed ??= new ChangedPlaces()
    changed.add(paths)
    areRightsChanged ||= paths.some(changesRights)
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
      connections.get(new URLSearchParams(parameters).get('ls') ?? '')?.hangUp()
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
        once: (person, requestId, write) =>
          world.journal.inOneGo(() => {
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
        hangUp: () => {
          end()
          socket.terminate()
        },
      })
      socket.on('message', data => connection.receive(String(data)))
      socket.on('close', end)
      socket.on('error', end)
      connection.greet(session, request.headers.host ?? 'localhost')
    })
  }

  const stop = () => {
    for (const {hangUp} of connections.values()) hangUp()
    sockets.close()
  }
  return {accept, stop}
}
