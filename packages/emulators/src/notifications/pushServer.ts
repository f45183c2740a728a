import type {IncomingMessage} from 'node:http'
import type {Duplex} from 'node:stream'
import {WebSocketServer} from 'ws'
import type {WebSocket} from 'ws'
import type {World} from '../World.ts'

/** What the real service still takes, in bytes. */
const largestMessage = 4096
/** A page that is being loaded again hears what was sent meanwhile, but not the news of days. */
const keptFor = 60_000

/** Devices wait here for their pushes: each opens a line under its token. */
export function createPushServer(world: World) {
  const sockets = new WebSocketServer({noServer: true})
  const lines = new Map<string, Set<WebSocket>>()
  let unheard: {sentAt: number; text: string; token: string}[] = []

  const accept = (request: IncomingMessage, stream: Duplex, head: Buffer) => {
    const token = new URL(request.url ?? '', 'http://localhost').searchParams.get('token') ?? ''
    if (token === '') {
      stream.destroy()
      return
    }
    sockets.handleUpgrade(request, stream, head, socket => {
      const devices = lines.get(token) ?? new Set()
      lines.set(token, devices.add(socket))
      for (const push of unheard) if (push.token === token) socket.send(push.text)
      unheard = unheard.filter(push => push.token !== token)
      const end = () => {
        devices.delete(socket)
        if (devices.size === 0) lines.delete(token)
      }
      socket.on('close', end)
      socket.on('error', end)
    })
  }

  const send = (token: string, text: string) => {
    const devices = lines.get(token)
    if (devices) for (const socket of devices) socket.send(text)
    else {
      const now = Date.now()
      // Thousands may be told at once: the others are not copied for each. The oldest come first.
      const firstKept = unheard.findIndex(({sentAt}) => sentAt > now - keptFor)
      unheard.splice(0, firstKept < 0 ? unheard.length : firstKept)
      unheard.push({sentAt: now, text, token})
    }
  }

  world.sendPush = (token, message) => {
    const text = JSON.stringify(message)
    if (Buffer.byteLength(text) > largestMessage) return 'too-big'
    world.journal.whenKept(() => send(token, text))
    return 'sent'
  }

  const stop = () => {
    for (const devices of lines.values()) for (const socket of devices) socket.terminate()
    sockets.close()
  }
  return {accept, stop}
}
