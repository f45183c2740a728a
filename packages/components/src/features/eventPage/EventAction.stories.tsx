import {type ComponentProps, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {ActiveEventContextProvider} from '@/features/events/activeEvent/ActiveEventContextProvider'
import {type EventAttendanceRecord, RsvpStatus} from '@/model/events/eventRecords'
import {GroupMembership} from '@/model/groups/join/GroupMembership'
import {HOUR, MINUTE} from '@/model/time/durations'
import type {StoryGroup} from '@/ui/gallery/storyGroup'
import {PureEventAction} from './EventAction'

type ActionProps = ComponentProps<typeof PureEventAction>

/** Start and end of the event, relative to the time when the story renders. */
const upcoming = [12 * HOUR, 15 * HOUR] as const
const happeningNow = [-15 * MINUTE, 2 * HOUR] as const
const past = [-15 * HOUR, -12 * HOUR] as const

const ignore = () => undefined

const member: Pick<ActionProps, 'priority' | 'joinRequirements'> = {
  priority: {
    canRsvpNow: true,
    durationTillCanRsvp: '',
    isKnown: true,
    onPriorityAccessRequest: ignore,
    priorityAccessButtonLabel: '',
    priorityAccessEnabled: false,
  },
  joinRequirements: {
    communityId: 'c1',
    isAdmin: false,
    isInGroup: true,
    isMemberOrCollabMember: true,
    membership: GroupMembership.NONE,
    profile: {},
    requiresManualApprovalToJoin: false,
    requiresPaidMembership: false,
  },
}

type Situation = {rsvp?: EventAttendanceRecord; isAdmin?: boolean; waitlistPosition?: number}

const action = (
  [begins, ends]: readonly [number, number],
  {rsvp, isAdmin = false, waitlistPosition = 0}: Situation = {},
) =>
  function EventActionStory() {
    const [now] = useState(() => Date.now())
    const event = {eventId: 'e1', timestamp: now + begins, timestampEnd: now + ends}
    const isWaitlisted = waitlistPosition > 0
    return (
      <ActiveEventContextProvider eventForTest={event} eventId="e1">
        <View style={styles.frame}>
          <PureEventAction
            {...member}
            rsvp={rsvp}
            event={event}
            isHost={false}
            onChatPress={ignore}
            userId="u1"
            waitlist={{hasWaitlist: isWaitlisted, isWaitlisted, waitlistPosition}}
            joinRequirements={{...member.joinRequirements, isAdmin}}
          />
        </View>
      </ActiveEventContextProvider>
    )
  }

const styles = StyleSheet.create({frame: {maxWidth: 500}})

const going = RsvpStatus.GOING

export const EventActionStories: StoryGroup = {
  stories: {
    'upcoming > can rsvp': action(upcoming),
    'upcoming > has RSVPed': action(upcoming, {rsvp: {going}}),
    'upcoming > waitlisted': action(upcoming, {rsvp: {going}, waitlistPosition: 1}),
    'happening now > check-in available': action(happeningNow),
    'happening now > checked-in': action(happeningNow, {rsvp: {checkedIn: true, going}}),
    'happening now > attendance available for hosts': action(happeningNow, {isAdmin: true}),
    'post-event > can check-in': action(past),
    'post-event > feedback': action(past, {rsvp: {checkedIn: true}}),
  },
  title: 'EventAction',
}
