import type {IncomingMessage} from 'node:http'
import type {Duplex} from 'node:stream'
import {WebSocketServer} from 'ws'
import type {WebSocket} from 'ws'
import type {World} from '../World.ts'

/** The size limit of Firebase Cloud Messaging, in bytes. */
const maxMessageBytes = 4096
/** In milliseconds. Pages that reload get the pushes that were sent in the meantime. */
const pendingPushLifetime = 60_000

/** Simulates the push service: devices connect with their token by WebSocket. */
export function createPushServer(world: World) {
  const sockets = new WebSocketServer({noServer: true})
  const socketsByToken = new Map<string, Set<WebSocket>>()
  let pendingPushes: {sentAt: number; text: string; token: string}[] = []

  const accept = (request: IncomingMessage, stream: Duplex, head: Buffer) => {
    const token = new URL(request.url ?? '', 'http://localhost').searchParams.get('token') ?? ''
    if (token === '') {
      stream.destroy()
      return
    }
    sockets.handleUpgrade(request, stream, head, socket => {
      const devices = socketsByToken.get(token) ?? new Set()
      socketsByToken.set(token, devices.add(socket))
      for (const push of pendingPushes) if (push.token === token) socket.send(push.text)
      pendingPushes = pendingPushes.filter(push => push.token !== token)
      const end = () => {
        devices.delete(socket)
        if (devices.size === 0) socketsByToken.delete(token)
      }
      socket.on('close', end)
      socket.on('error', end)
    })
  }

  const send = (token: string, text: string) => {
    const devices = socketsByToken.get(token)
    if (devices) for (const socket of devices) socket.send(text)
    else {
      const now = Date.now()
      // The oldest pushes come first. Removes the expired ones in place, since thousands may be sent at once.
      const firstRecent = pendingPushes.findIndex(({sentAt}) => sentAt > now - pendingPushLifetime)
      pendingPushes.splice(0, firstRecent < 0 ? pendingPushes.length : firstRecent)
      pendingPushes.push({sentAt: now, text, token})
    }
  }

  world.sendPush = (token, message) => {
    const text = JSON.stringify(message)
    if (Buffer.byteLength(text) > maxMessageBytes) return 'too-big'
    world.journal.afterCommit(() => send(token, text))
    return 'sent'
  }

  const stop = () => {
    for (const devices of socketsByToken.values()) for (const socket of devices) socket.terminate()
    sockets.close()
  }
  return {accept, stop}
}
