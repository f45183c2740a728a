import {startEmulators} from './startEmulators.ts'

/**
 * Starts a back end beside any others. An app finds it by the one number by which all its ports are
 * shifted.
 */
export async function startOnFreePorts() {
  for (let attempt = 1; ; attempt += 1) {
    const portOffset = 10_000 + Math.floor(Math.random() * 40_000)
    try {
      return {...(await startEmulators({portOffset})), portOffset}
    } catch (error) {
      const isTaken = error instanceof Error && 'code' in error && error.code === 'EADDRINUSE'
      if (!isTaken || attempt === 10) throw error
    }
  }
}
