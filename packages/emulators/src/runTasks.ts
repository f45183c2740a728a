import {NotPersistedError} from './persistence/Journal.ts'
import type {World} from './World.ts'

/** Runs each task in its own transaction. A task that fails is logged, and the others still run. */
export function runTasks(world: World, tasks: readonly ((world: World) => void)[]) {
  for (const task of tasks) {
    try {
      world.journal.runTransaction(() => task(world))
    } catch (error) {
      // A storage failure is already logged, and the next run tries again.
      if (!(error instanceof NotPersistedError)) console.error('A task failed', error)
    }
  }
}
