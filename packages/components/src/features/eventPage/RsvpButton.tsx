import {useContext, useEffect} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {InvitedBy} from '@/features/joining/join/InvitedBy'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {WarmUpFunction} from '@/model/data/calls/WarmUpFunction'
import {useMinCodeVersion} from '@/model/device/useMinCodeVersion'
import {type EventRecord, RsvpStatus} from '@/model/events/eventRecords'
import {ActiveEventContext} from '@/model/events/openEvent/ActiveEventContext'
import {useEventRegistrationTypesQuery} from '@/model/events/queries/useEventRegistrationTypesQuery'
import {IsPaidEvent} from '@/model/events/rules/eventPrices'
import {HasEventEnded} from '@/model/events/rules/eventTimes'
import {registrationTypeName} from '@/model/events/rules/registrationTypeName'
import {useWaitlistState} from '@/model/events/useWaitlistState'
import type {PersonalInvite} from '@/model/invites/personalInvite'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {PastEventWarning} from './PastEventWarning'
import {usePriorityAccessEvent} from './usePriorityAccessEvent'

type RsvpButtonProps = {
  /** Shown instead of the message input in a chat for attendees only. */
  context?: 'chat'
  event: EventRecord | null
  going?: RsvpStatus
  invite?: PersonalInvite | null
  /**
   * False while the user's RSVP is loading. The button is busy then, because the user may be registered
   * already.
   */
  isRsvpKnown?: boolean
  registrationTypeId?: string
  testID?: string
}

/** False while the types haven't loaded, for example offline. */
const useIsRegistrationClosed = (eventId: string) => {
  const {data} = useEventRegistrationTypesQuery(eventId)
  if (!data) return false
  return !(data.registrationTypes ?? []).some(
    ({goingStatus = RsvpStatus.GOING}) =>
      goingStatus === RsvpStatus.GOING || goingStatus === RsvpStatus.INTERESTED,
  )
}

const useStatusLabel = ({event, going = '', registrationTypeId = ''}: RsvpButtonProps) => {
  const userId = useSelector(selectActiveUserId)
  const {isWaitlisted, waitlistPosition} = useWaitlistState({event, userId})
  const {t} = useTranslation()
  if (event?.hostUserIds?.[userId]) return t('events:youAreHosting')
  if (isWaitlisted) return t('events:onWaitlistCount', {count: waitlistPosition})
  if (going === RsvpStatus.INTERESTED) return t('events:rsvpInterested')
  if (going === RsvpStatus.NOT_GOING) return t('events:rsvpNotGoing')
  if (going !== RsvpStatus.GOING) return ''
  const name = registrationTypeName(event?.registrationTypes?.[registrationTypeId]?.name)
  return name ? t('events:rsvpConfirmedWithRegistrationType', {name}) : t('events:rsvpGoing')
}

/** Registers the user, or shows their current RSVP status. */
export function RsvpButton(props: RsvpButtonProps) {
  const {context, event, going = '', invite, isRsvpKnown = true, testID} = props
  const logger = useLoggingService()
  const checkVersion = useMinCodeVersion()
  const userId = useSelector(selectActiveUserId)
  const [{fullTypes, registrationTypes, userSpecificEventPriceString}, change] =
    useContext(ActiveEventContext)
  const {canRsvpNow, isKnown, onPriorityAccessRequest, priorityAccessButtonLabel} =
    usePriorityAccessEvent({relation: 'member'})
  const statusLabel = useStatusLabel(props)
  const isClosed = useIsRegistrationClosed(event?.eventId ?? '')
  const isPaid = IsPaidEvent(event)
  // The button stays active for users who are only interested.
  const isFull =
    fullTypes.length > 0 &&
    !registrationTypes.some(({goingStatus}) => goingStatus === RsvpStatus.GOING)
  useEffect(() => {
    if (isPaid) void WarmUpFunction('stripe-createEventPaymentIntent', logger)
  }, [isPaid, logger])
  const {t} = useTranslation()
  const [isWarningOpen, openWarning, closeWarning] = useZorviDialogState()
  if (!event) return null

  const isNotGoing = going === RsvpStatus.NOT_GOING
  const start = () => {
    if (event.hostUserIds?.[userId]) return
    logger.logEvent(AnalyticsEvent.Events_RsvpStart, {eventId: event.eventId})
    if (!checkVersion(event.minCodeVersion, true)) change({showRegistrationFlow: true})
  }
  const press = () => {
    if (!canRsvpNow && !statusLabel) onPriorityAccessRequest()
    else if (HasEventEnded(event)) openWarning()
    else start()
  }

  return (
    <View>
      <InvitedBy context="eventInvite" invite={invite ?? undefined} style={styles.invitation} />
      {context === 'chat' && isNotGoing && (
        <View style={styles.chatNote}>
          <ZorviTypography onPress={start} style={styles.chatText} variant="body2-regular">
            {t('events:onlyAttendeesCanJoinChat')}
          </ZorviTypography>
          <ZorviTypography
            color={NewPalette.secondary.base}
            onPress={press}
            role="link"
            style={styles.link}
            variant="body2-medium"
          >
            {t('events:rsvpUpdate')}
          </ZorviTypography>
        </View>
      )}
      <View style={styles.row}>
        {isPaid && !isClosed && userSpecificEventPriceString !== '' && (
          <View>
            <ZorviTypography color={NewPalette.grey[500]} variant="caption-regular">
              {t(isFull ? 'groupDiscovery:currentlyFull' : 'payments:cost')}
            </ZorviTypography>
            <ZorviTypography testID={TestId.Event_RsvpButton_Price} variant="title2-semibold">
              {userSpecificEventPriceString}
            </ZorviTypography>
          </View>
        )}
        <View style={styles.button}>
          <NewZorviButton
            busy={!isKnown || !isRsvpKnown}
            color={NewPalette.secondary.base}
            disabled={isClosed || !event.eventId || isNotGoing}
            label={
              isClosed
                ? t('events:registrationClosed')
                : (!statusLabel && priorityAccessButtonLabel) ||
                  statusLabel ||
                  t('events:rsvpRegister')
            }
            onPress={press}
            size="large"
            testID={canRsvpNow ? testID : TestId.Event_RsvpButton_EarlyAccessRequired}
          />
        </View>
      </View>
      <PastEventWarning onDismiss={closeWarning} visible={isWarningOpen} />
    </View>
  )
}

const styles = StyleSheet.create({
  button: {flex: 1, minWidth: 200},
  chatNote: {flexDirection: 'row', gap: 8, marginBottom: 8},
  chatText: {flex: 1},
  invitation: {marginBottom: StyleConstants.SPACING},
  link: {textDecorationLine: 'underline'},
  // Wraps, so that a long price range appears above the button.
  row: {
    alignItems: 'center',
    columnGap: StyleConstants.SPACING * 2,
    flexDirection: 'row',
    flexWrap: 'wrap',
    rowGap: StyleConstants.SPACING / 2,
  },
})
