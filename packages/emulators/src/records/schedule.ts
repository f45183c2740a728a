import {repeatEndedEvents} from '../events/recurrence.ts'
import {sendDueReminders} from '../notifications/reminders.ts'
import {settleEventPayments} from '../payments/eventPayments.ts'
import {settleMemberships} from '../payments/memberships.ts'
import type {World} from '../World.ts'

/** What happens by itself as time goes by. Each area adds its own; all may run at any time. */
const tasks: readonly ((world: World) => void)[] = [
  ({database}) => repeatEndedEvents(database),
  ({database}) => settleMemberships(database),
  ({database}) => settleEventPayments(database),
  world => sendDueReminders(world),
]

const interval = 20_000

/** Answers how to stop. */
export function runSchedule(world: World) {
  const run = () => {
    for (const task of tasks) task(world)
  }
  run()
  const timer = setInterval(run, interval)
  return () => clearInterval(timer)
}
