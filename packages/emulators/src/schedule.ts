import {deleteOldResponses} from './storedResponses.ts'
import {postMilestones} from './chat/eventUpdates.ts'
import {updateDueMetrics} from './events/memberMetrics.ts'
import {repeatEndedEvents} from './events/recurrence.ts'
import {transferDueMembers} from './mailing/mailchimp.ts'
import {sendDueDigests} from './mailing/weeklyDigest.ts'
import {sendDueReminders} from './notifications/reminders.ts'
import {processEventPayments} from './payments/eventPayments.ts'
import {processDueMemberships} from './payments/processMemberships.ts'
import {updateAllMembersVisibility} from './records/presence.ts'
import {runTasks} from './runTasks.ts'
import type {World} from './World.ts'
import {simulateVisits} from './samples/sampleVisits.ts'

/** Limits the charges and repeated events per run, because requests wait while a run is processed. */
const maxPerRun = 200

/** Tasks that run periodically. They can run at any time. */
const tasks: readonly ((world: World) => void)[] = [
  ({database}) => repeatEndedEvents(database, Date.now(), maxPerRun),
  ({database}) => postMilestones(database),
  world => processDueMemberships(world, Date.now(), maxPerRun),
  world => processEventPayments(world),
  world => sendDueReminders(world),
  world => sendDueDigests(world),
  world => transferDueMembers(world),
  world => updateDueMetrics(world),
  world => simulateVisits(world),
  world => updateAllMembersVisibility(world),
  world => deleteOldResponses(world),
]

const interval = 20_000

/** Returns a function that stops the schedule. */
export function runSchedule(world: World) {
  const run = () => runTasks(world, tasks)
  run()
  const timer = setInterval(run, interval)
  return () => clearInterval(timer)
}
