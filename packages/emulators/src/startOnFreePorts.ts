import {startEmulators} from './startEmulators.ts'

/**
 * Starts a back end next to others that are running. The returned `portOffset`, which is added to all default
 * ports, tells an app where to find it.
 */
export async function startOnFreePorts() {
  for (let attempt = 1; ; attempt += 1) {
    // Higher ports are used by the operating system for outgoing connections.
    const portOffset = 10_000 + Math.floor(Math.random() * 13_000)
    try {
      return {...(await startEmulators({portOffset})), portOffset}
    } catch (error) {
      // Jest has its own `Error` class, so `instanceof Error` is false for system errors.
      const isTaken = Object(error).code === 'EADDRINUSE'
      if (!isTaken || attempt === 10) throw error
    }
  }
}
