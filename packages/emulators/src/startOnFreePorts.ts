import {startEmulators} from './startEmulators.ts'

/**
 * Starts a back end beside any others. An app finds it by the one number by which all its ports are
 * shifted.
 */
export async function startOnFreePorts() {
  for (let attempt = 1; ; attempt += 1) {
    // Above lie the ports that the system gives to outgoing connections.
    const portOffset = 10_000 + Math.floor(Math.random() * 13_000)
    try {
      return {...(await startEmulators({portOffset})), portOffset}
    } catch (error) {
      // Test runners have errors of their own: one of the system is no "Error" to them.
      const isTaken = Object(error).code === 'EADDRINUSE'
      if (!isTaken || attempt === 10) throw error
    }
  }
}
