import Check from 'lucide-react-native/icons/check'
import ChevronDown from 'lucide-react-native/icons/chevron-down'
import ChevronRight from 'lucide-react-native/icons/chevron-right'
import User from 'lucide-react-native/icons/user'
import {memo, useContext} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {MemberListItemCompact} from '@/features/members/rows/MemberListItemCompact'
import {
  type EventAttendanceRecord,
  type EventRecord,
  joinMessageAndNote,
  IsPositiveRsvp,
  ReservedRegistrationTypeId,
  RsvpStatus,
} from '@/model/events/eventRecords'
import {ActiveEventContext} from '@/model/events/openEvent/ActiveEventContext'
import {IsPaidEvent} from '@/model/events/rules/eventPrices'
import {registrationTypeName} from '@/model/events/rules/registrationTypeName'
import {
  selectCommunityMembersForCommunityId,
  selectHasCommunityMembers,
} from '@/model/groups/communitiesSelectors'
import type {RootState} from '@/model/store/RootState'
import {isolateRightToLeft} from '@/translations/rightToLeft'
import {capitalizeWords} from '@/translations/textHelpers'
import {useTranslation} from '@/translations/useTranslation'
import {GreenBadge} from '@/ui/badges/GreenBadge'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {EditableEventPrice} from './EditableEventPrice'
import {countGuests, type RsvpSection} from './rsvpRows'

type SectionHeaderProps = {isOpen: boolean; onPress: () => void; section: RsvpSection}

export function SectionHeader({isOpen, onPress, section}: SectionHeaderProps) {
  const Chevron = isOpen ? ChevronDown : ChevronRight
  return (
    <FadingPressable aria-expanded={isOpen} onPress={onPress} role="button" style={styles.header}>
      <ZorviTypography role="heading" variant="title2-semibold">
        {isolateRightToLeft(capitalizeWords(registrationTypeName(section.descriptor.name)))}・
        {section.count}
      </ZorviTypography>
      <Chevron color={NewPalette.secondary.base} size={24} />
    </FadingPressable>
  )
}

const CheckedIn = () => (
  <View style={styles.check}>
    <Check color={NewPalette.white} size={12} strokeWidth={4} />
  </View>
)

type RsvpPersonProps = {
  isEventAdmin: boolean
  /** Notes are private to the hosts. Answers to the hosts' question are public. */
  mayReadNotes: boolean
  onPress: (userId: string) => void
  position: number
  section: RsvpSection
  userId: string
}

/** Memoized, so that an RSVP re-renders only its own row. */
export const RsvpPerson = memo(function RsvpPerson(props: RsvpPersonProps) {
  const {isEventAdmin, mayReadNotes, onPress, position, section, userId} = props
  const [{event, eventAttendance, registrationTypes}] = useContext(ActiveEventContext)
  const rsvp = eventAttendance?.[userId]
  const {goingStatus = RsvpStatus.NONE, id} = section.descriptor
  const isGoing = goingStatus === RsvpStatus.GOING
  const guestCount = isGoing ? countGuests(rsvp) : 0
  const showsPrice = isEventAdmin && IsPaidEvent(event) && !event?.canceled
  const isWaitlist = id === ReservedRegistrationTypeId.WAITLIST
  const typeName =
    isWaitlist && isEventAdmin && registrationTypes.length > 1
      ? registrationTypes.find(type => type.id === rsvp?.registrationTypeId)?.name
      : ''
  // Former hosts still have the notes on their device.
  const answer = event?.attendeeQuestions ? rsvp?.message : ''
  const note = mayReadNotes ? joinMessageAndNote(rsvp) : answer
  return (
    <View>
      <MemberListItemCompact
        action={
          showsPrice && IsPositiveRsvp(goingStatus) ? (
            <EditableEventPrice rsvp={rsvp} userId={userId} />
          ) : undefined
        }
        badge={rsvp?.checkedIn ? CheckedIn : undefined}
        fullName={rsvp?.fullName}
        nameSuffix={guestCount > 0 ? `(+${guestCount})` : undefined}
        onPress={() => onPress(userId)}
        right={event && <GuestPill event={event} userId={userId} />}
        showBadges
        subtext={[typeName, note].filter(Boolean).join(' • ')}
        testID={`${goingStatus}-${position}`}
        userId={userId}
      />
      {guestCount > 0 && <Guests rsvp={rsvp} showsPrice={showsPrice} userId={userId} />}
    </View>
  )
})

/** Marks attendees from outside the group, once the group's members have loaded. */
function GuestPill({event, userId}: {event: EventRecord; userId: string}) {
  const {t} = useTranslation()
  const {communityId = ''} = event
  const isOutsider = useSelector(
    (state: RootState) =>
      selectHasCommunityMembers(state, communityId) &&
      !selectCommunityMembersForCommunityId(state, communityId)[userId],
  )
  const isOpenToOthers = communityId !== '' && event.requiresCommunitySignUp === false
  return isOpenToOthers && isOutsider ? (
    <GreenBadge
      backgroundColor={NewPalette.grey[100]}
      color={NewPalette.grey[500]}
      value={t('events:guest')}
    />
  ) : null
}

type GuestsProps = {
  rsvp: EventAttendanceRecord | undefined
  showsPrice: boolean
  userId: string
}

function Guests({rsvp, showsPrice, userId}: GuestsProps) {
  const guests = Object.entries(rsvp?.guests ?? {})
    .filter(([, guest]) => guest)
    .toSorted(([, one], [, other]) => (one.order ?? 0) - (other.order ?? 0))
  return (
    <View style={styles.guests} testID={TestId.Event_Rsvp_Guests}>
      {guests.map(([guestId, {fullName}]) => (
        <View key={guestId} style={styles.guest}>
          <User color={NewPalette.grey[500]} size={16} />
          <ZorviTypography numberOfLines={1} style={styles.guestName} variant="body2-regular">
            {fullName}
          </ZorviTypography>
          {showsPrice && <EditableEventPrice rsvp={rsvp} guestId={guestId} userId={userId} />}
        </View>
      ))}
    </View>
  )
}

const styles = StyleSheet.create({
  check: {
    alignItems: 'center',
    backgroundColor: NewPalette.primary.base,
    borderColor: NewPalette.bg,
    borderRadius: 10,
    borderWidth: 2,
    height: 20,
    justifyContent: 'center',
    width: 20,
  },
  guest: {alignItems: 'center', flexDirection: 'row', gap: 8, paddingVertical: 4},
  guestName: {flex: 1},
  guests: {paddingLeft: StyleConstants.SPACING * 3},
  header: {
    alignItems: 'center',
    flexDirection: 'row',
    justifyContent: 'space-between',
    paddingBottom: 8,
    paddingTop: 24,
  },
})
