import {ActiveEventContext, noActiveEvent} from '@/model/events/openEvent/ActiveEventContext'
import {PaidMembershipStatus} from '@/model/payments/membershipRecords'
import type {StoryGroup} from '@/ui/gallery/storyGroup'
import {Variants} from '@/ui/gallery/Variants'
import {EventAttendanceListItem} from './EventAttendanceListItem'

type Variant = {checkedIn?: boolean; status: PaidMembershipStatus}

const variants: Record<string, Variant> = {
  'checked in': {checkedIn: true, status: PaidMembershipStatus.ACTIVE},
  'membership: canceled': {status: PaidMembershipStatus.CANCELED_USER},
  'membership: past due': {status: PaidMembershipStatus.PAST_DUE_UNPAID},
  'membership: trial expired': {status: PaidMembershipStatus.TRIAL_EXPIRED},
  'membership: trialing': {status: PaidMembershipStatus.TRIALING},
  'membership: unpaid': {status: PaidMembershipStatus.CANCELED_UNPAID},
  'not checked in': {status: PaidMembershipStatus.ACTIVE},
}

const period = {
  currentPeriodEndTimestamp: new Date(2022, 0, 31).getTime(),
  currentPeriodStartTimestamp: new Date(2022, 0, 1).getTime(),
}

const draw = ({checkedIn, status}: Variant) => (
  <ActiveEventContext
    value={[{...noActiveEvent, eventAttendance: {u1: {checkedIn}}}, () => undefined]}
  >
    <EventAttendanceListItem
      membershipStatus={{...period, status}}
      mode="onlyAttendees"
      userId="u1"
    />
  </ActiveEventContext>
)

export const EventAttendanceListItemStories: StoryGroup = {
  stories: {all: () => <Variants render={draw} variants={variants} />},
  title: 'Events/EventAttendanceListItem',
}
