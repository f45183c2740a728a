import {NotPersistedError} from './persistence/Journal.ts'
import type {World} from './World.ts'

/** Each by itself: one record that a task can't deal with must not stop the others, nor the back end. */
export function runTasks(world: World, tasks: readonly ((world: World) => void)[]) {
  for (const task of tasks) {
    try {
      world.journal.runTransaction(() => task(world))
    } catch (error) {
      // Where nothing can be stored, the reason stands there already, and the next turn tries again.
      if (!(error instanceof NotPersistedError)) console.error('A task failed', error)
    }
  }
}
