import {DAY} from '../../time/durations.ts'
import type {EventRecord} from '../eventRecords.ts'

type EventToOpen = Pick<EventRecord, 'chosenTimes' | 'createdAt' | 'priorityAccess' | 'timestamp'>

/** When registration opens for members without priority access; Infinity if no delay is set. */
export const generalRegistrationOpensAt = ({
  chosenTimes,
  createdAt = 0,
  priorityAccess,
  timestamp = 0,
}: EventToOpen) => {
  const delay = (priorityAccess?.durationInDays ?? 0) * DAY
  if (!delay) return Infinity
  // A repeated date is created when the previous one has ended, so the full delay might last beyond its
  // start.
  return chosenTimes ? Math.min(createdAt + delay, timestamp - DAY) : createdAt + delay
}
