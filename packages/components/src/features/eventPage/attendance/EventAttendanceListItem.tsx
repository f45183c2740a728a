import {memo, useContext, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {UserProfileModal} from '@/features/members/memberModals'
import {MemberListItemCompact} from '@/features/members/rows/MemberListItemCompact'
import type {EventAttendanceRecord, ListedRegistrationType} from '@/model/events/eventRecords'
import {ActiveEventContext} from '@/model/events/openEvent/ActiveEventContext'
import {selectCommunityMember} from '@/model/groups/communitiesSelectors'
import type {MembershipStatusRecord} from '@/model/payments/membershipRecords'
import type {RootState} from '@/model/store/RootState'
import {GreenBadge} from '@/ui/badges/GreenBadge'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {countGuests} from '../rsvps/rsvpRows'
import {EventAttendanceButton} from './EventAttendanceButton'

type EventAttendanceListItemProps = {
  membershipStatus?: MembershipStatusRecord | null
  mode: string
  testID?: string
  userId: string
}

/** An attendee in the check-in list, with their guests. */
export function EventAttendanceListItem(props: EventAttendanceListItemProps) {
  const [{event, eventAttendance, eventId, registrationTypes}] = useContext(ActiveEventContext)
  return (
    <AttendeeRow
      {...props}
      communityId={event?.communityId ?? ''}
      eventId={eventId}
      isHost={!!event?.hostUserIds?.[props.userId]}
      registrationTypes={registrationTypes}
      rsvp={eventAttendance?.[props.userId]}
    />
  )
}

type AttendeeRowProps = EventAttendanceListItemProps & {
  communityId: string
  eventId: string
  isHost: boolean
  registrationTypes: readonly ListedRegistrationType[]
  rsvp: EventAttendanceRecord | undefined
}

/** Memoized, so that a check-in re-renders only its own row. */
const AttendeeRow = memo(function AttendeeRow({communityId, ...props}: AttendeeRowProps) {
  const {membershipStatus, rsvp, testID, userId} = props
  const member = useSelector((state: RootState) =>
    selectCommunityMember(state, communityId, userId),
  )
  const metrics = member?.metrics
  const [isProfileOpen, setIsProfileOpen] = useState(false)
  const guestCount = countGuests(rsvp)
  const eventCount = (metrics?.allTimeEventAttendanceCount ?? 0) + (metrics?.allTimeHostCount ?? 0)
  const guests = Object.entries(rsvp?.guests ?? {})
    .filter(([, guest]) => guest)
    .toSorted(([, one], [, other]) => (one.order ?? 0) - (other.order ?? 0))
  return (
    <View style={styles.item}>
      <MemberListItemCompact
        action={
          <EventAttendanceButton
            {...props}
            name={rsvp?.fullName || member?.fullName}
            testID={testID}
          />
        }
        badge={
          eventCount > 0
            ? () => (
                <GreenBadge
                  backgroundColor={NewPalette.secondary.base}
                  size="small"
                  value={eventCount}
                />
              )
            : undefined
        }
        fetchUserProfile
        fullName={rsvp?.fullName}
        membershipStatus={membershipStatus}
        nameSuffix={guestCount > 0 ? `(+${guestCount})` : undefined}
        onPress={() => setIsProfileOpen(true)}
        userId={userId}
      />
      {guestCount > 0 && (
        <View style={styles.guests}>
          {guests.map(([guestId, {fullName}]) => (
            <View key={guestId} style={styles.guest}>
              <ZorviTypography numberOfLines={1} style={styles.name}>
                {fullName}
              </ZorviTypography>
              <EventAttendanceButton
                {...props}
                guestId={guestId}
                isHost={false}
                name={fullName}
                testID={undefined}
              />
            </View>
          ))}
        </View>
      )}
      <UserProfileModal
        contextCommunityId={communityId}
        onDismiss={() => setIsProfileOpen(false)}
        userId={userId}
        visible={isProfileOpen}
      />
    </View>
  )
})

const styles = StyleSheet.create({
  guest: {alignItems: 'center', flexDirection: 'row', gap: 8, paddingVertical: 4},
  guests: {
    borderLeftColor: NewPalette.grey[200],
    borderLeftWidth: 1,
    marginLeft: 20,
    paddingLeft: StyleConstants.SPACING,
  },
  item: {paddingHorizontal: StyleConstants.SPACING, paddingVertical: 4},
  name: {flex: 1},
})
