import {DAY} from '../../time/durations.ts'
import type {EventRecord} from '../eventRecords.ts'

type EventToOpen = Pick<EventRecord, 'chosenTimes' | 'createdAt' | 'priorityAccess' | 'timestamp'>

/** When everybody may register, where some members may before; never, without a delay. */
export const generalRegistrationOpensAt = ({
  chosenTimes,
  createdAt = 0,
  priorityAccess,
  timestamp = 0,
}: EventToOpen) => {
  const delay = (priorityAccess?.durationInDays ?? 0) * DAY
  if (!delay) return Infinity
  // A repeated date is made when the last one has ended: a week's delay would outlast all of its time.
  return chosenTimes ? Math.min(createdAt + delay, timestamp - DAY) : createdAt + delay
}
