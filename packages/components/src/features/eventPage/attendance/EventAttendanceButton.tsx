import Check from 'lucide-react-native/icons/check'
import Megaphone from 'lucide-react-native/icons/megaphone'
import {useState} from 'react'
import {useSelector} from 'react-redux'
import {RsvpOptionsMenu} from '@/features/registration/RsvpOptionsMenu'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {IncrementUserInteraction} from '@/model/analytics/counters'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectUserInteractions} from '@/model/analytics/userEventsSelectors'
import {FirebaseFunctionsErrorWasHandled} from '@/model/data/calls/FirebaseFunctionsError'
import {refusalKey} from '@/model/data/calls/refusals'
import {
  type EventAttendanceRecord,
  type ListedRegistrationType,
  ReservedRegistrationTypeId,
  RsvpStatus,
} from '@/model/events/eventRecords'
import {EventsFirebase} from '@/model/events/EventsFirebase'
import {type MembershipStatusRecord, PaidMembershipStatus} from '@/model/payments/membershipRecords'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {useHasSeenState} from '@/ui/buttons/useHasSeenState'
import {ZorviIconButton} from '@/ui/buttons/ZorviIconButton'
import {NewPalette} from '@/ui/look/palette'
import {NewZorviDialog} from '@/ui/overlays/dialogs/NewZorviDialog'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {useHasOpened} from '@/ui/overlays/layers/useHasOpened'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'

const {CANCELED_UNPAID, PAST_DUE, PAST_DUE_UNPAID, TRIAL_EXPIRED} = PaidMembershipStatus
const unpaidStatuses: readonly string[] = [
  TRIAL_EXPIRED,
  PAST_DUE,
  PAST_DUE_UNPAID,
  CANCELED_UNPAID,
]
const hideReminderInteraction = 'DontShow_PaymentReminderSent'
const notGoingTypeIds: readonly string[] = [
  '',
  ReservedRegistrationTypeId.INTERESTED,
  ReservedRegistrationTypeId.NOT_GOING,
]

type EventAttendanceButtonProps = {
  eventId: string
  /** Omitted, the button checks in the attendee instead of a guest. */
  guestId?: string
  isHost: boolean
  membershipStatus?: MembershipStatusRecord | null
  mode: string
  /** The attendee's name, for screen readers. */
  name?: string
  registrationTypes: readonly ListedRegistrationType[]
  rsvp: EventAttendanceRecord | undefined
  testID?: string
  userId: string
}

/** Stays white when the button is disabled, because it is a label and not an unavailable action. */
const HostIcon = ({size}: {size?: number | string}) => (
  <Megaphone color={NewPalette.white} size={size} />
)

/** Checks an attendee or a guest in or out. */
export function EventAttendanceButton(props: EventAttendanceButtonProps) {
  const {eventId, guestId, isHost, membershipStatus, mode, name, registrationTypes, rsvp} = props
  const {testID, userId} = props
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const showSnackbar = useShowSnackbar()
  const isReminderHidden = Boolean(
    useSelector(selectUserInteractions)[hideReminderInteraction]?.count,
  )
  const {t} = useTranslation()
  const [isBusy, setIsBusy] = useState(false)
  const [isChoosing, choose, closeChoice] = useZorviDialogState()
  const hasMenuOpened = useHasOpened(isChoosing)
  const [isReminderOpen, openReminder, closeReminder] = useZorviDialogState()
  const isCheckedIn = Boolean(guestId ? rsvp?.guests?.[guestId]?.checkedIn : rsvp?.checkedIn)
  const hasSeenState = useHasSeenState(isCheckedIn)

  const save = async (checkedIn: boolean, registrationTypeId = '') => {
    const pastDue = unpaidStatuses.includes(membershipStatus?.status ?? '')
    logger.logEvent(AnalyticsEvent.EVENTS_CHECK_IN, {checkedIn, eventId, mode, pastDue})
    setIsBusy(true)
    try {
      const {data} = await EventsFirebase.UpdateEventCheckIn({
        checkedIn,
        eventId,
        guestId,
        logger,
        memberId: userId,
        registrationTypeId,
      })
      // The back end doesn't remind guests and former members.
      if (data?.isReminded && !isReminderHidden) openReminder()
    } catch (error) {
      logger.logError(error, 'failed to check in/out member', {eventId})
      if (!FirebaseFunctionsErrorWasHandled(error)) {
        showSnackbar({text: t(refusalKey(error) ?? 'shared:genericError'), variant: 'danger'})
      }
    }
    setIsBusy(false)
  }
  const types = registrationTypes.filter(
    ({goingStatus = RsvpStatus.GOING}) => goingStatus === RsvpStatus.GOING,
  )
  const needsType =
    !guestId && types.length > 1 && notGoingTypeIds.includes(rsvp?.registrationTypeId ?? '')

  const describe = () => {
    if (isHost) return t('events:host')
    return t(isCheckedIn ? 'eventAttendances:checkedIn' : 'eventAttendances:checkIn')
  }
  return (
    <>
      <ZorviIconButton
        Icon={isHost ? HostIcon : Check}
        accessibilityLabel={[describe(), name].filter(Boolean).join(': ')}
        backgroundColor={isHost || isCheckedIn ? NewPalette.primary.base : undefined}
        busy={isBusy}
        disabled={isHost}
        iconColor={isCheckedIn ? NewPalette.white : NewPalette.fg}
        onPress={() => {
          if (!hasSeenState()) return
          if (needsType && !isCheckedIn) choose()
          else void save(!isCheckedIn)
        }}
        testID={testID}
      />
      {hasMenuOpened && (
        <RsvpOptionsMenu
          context="attendance"
          forAttendee
          onDismiss={closeChoice}
          // Another host may have checked them in while the menu was open.
          onSelect={(_, registrationTypeId) => void save(true, registrationTypeId)}
          showNotGoingOptions={false}
          visible={isChoosing}
        />
      )}
      <NewZorviDialog
        actions={[{label: t('eventAttendances:gotIt')}]}
        body={t('eventAttendances:paymentReminderBody')}
        offerDontShowAgain
        onDismiss={isChecked => {
          if (isChecked === true) void dispatch(IncrementUserInteraction(hideReminderInteraction))
          closeReminder()
        }}
        title={t('eventAttendances:paymentReminderTitle')}
        visible={isReminderOpen}
      />
    </>
  )
}
