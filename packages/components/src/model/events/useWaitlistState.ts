import {useSelector} from 'react-redux'
import type {EventRecord} from './eventRecords'
import {type EventsRootState, selectEventAttendance} from './eventsSelectors'
import {GetEventWaitlist} from './eventWaitlist'

const noIds: string[] = []

/** An event's waitlist from the user's perspective. The position starts at 1; 0 means not waitlisted. */
export const useWaitlistState = ({
  event,
  userId,
}: {
  event: EventRecord | null | undefined
  userId: string
}) => {
  const attendance = useSelector((state: EventsRootState) =>
    selectEventAttendance(state, event?.eventId ?? ''),
  )
  const waitlist = GetEventWaitlist(event, attendance)
  const {confirmedUserIds = noIds, hasWaitlist = false, remainingCapacity = 0} = waitlist ?? {}
  const waitlistUserIds = waitlist?.waitlistUserIds ?? noIds
  const waitlistPosition = waitlistUserIds.indexOf(userId) + 1
  return {
    hasWaitlist,
    isWaitlisted: waitlistPosition > 0,
    showWaitlist: hasWaitlist && remainingCapacity === 0 && !confirmedUserIds.includes(userId),
    waitlist,
    waitlistPosition,
    waitlistUserIds,
  }
}
