import ThumbsUp from 'lucide-react-native/icons/thumbs-up'
import {type ReactNode, useContext} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {JoinNowButton} from '@/features/joining/join/JoinNowButton'
import {PaywallContextualMenu} from '@/features/payments/paywall/PaywallContextualMenu'
import {PaywallVisibilityContextProvider} from '@/features/payments/paywall/PaywallVisibilityContext'
import {RegistrationFlow} from '@/features/registration/RegistrationFlow'
import {eventEnd, type EventRecord, IsPositiveRsvp, RsvpStatus} from '@/model/events/eventRecords'
import {ActiveEventContext} from '@/model/events/openEvent/ActiveEventContext'
import {chooseEventAction, EventActionState} from '@/model/events/openEvent/eventActionState'
import {useEventViewer} from '@/model/events/openEvent/useEventViewer'
import {useEventRegistrationTypesQuery} from '@/model/events/queries/useEventRegistrationTypesQuery'
import {useClock} from '@/model/time/useClock'
import {useWaitlistState} from '@/model/events/useWaitlistState'
import type {PersonalInvite} from '@/model/invites/personalInvite'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {useBottomBar} from '@/ui/layout/bottomBars'
import {useIsConnected} from '@/ui/layout/notes/useIsConnected'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {CheckInBanner} from './CheckInBanner'
import {PastEventWarning} from './PastEventWarning'
import {RsvpButton} from './RsvpButton'
import {RsvpMessageDialog} from './RsvpMessageDialog'
import {RsvpStatusBanner, type ViewerProps} from './RsvpStatusBanner'
import {usePriorityAccessEvent} from './usePriorityAccessEvent'
import {useJoinRequirements} from './useJoinRequirements'
import {ZorviBanner} from './ZorviBanner'

type EventActionProps = {
  context?: 'memberEvent' | 'publicEvent'
  invite?: PersonalInvite | null
  onChatPress: () => void
}

/** The bar at the bottom of the event page, with the user's next action. */
export function EventAction(props: EventActionProps) {
  const [{event, pastEventWarningVisible, showRegistrationFlow}, change] =
    useContext(ActiveEventContext)
  // If the event is canceled meanwhile, an open registration form keeps its input until the back end
  // responds.
  if (!event || (event.canceled && !showRegistrationFlow)) return null
  return (
    <>
      {!event.canceled && <EventActionBar {...props} event={event} />}
      <PastEventWarning
        onDismiss={() => change({pastEventWarningVisible: false})}
        visible={pastEventWarningVisible}
      />
      {/* Outside the bar, because a registration changes the bar's state while the flow is still open. */}
      <RegistrationFlow
        eventId={event.eventId ?? ''}
        invite={props.invite}
        onDismiss={() => change({showRegistrationFlow: false})}
        visible={showRegistrationFlow}
      />
    </>
  )
}

type BarProps = EventActionProps & {event: EventRecord}

function EventActionBar(props: BarProps) {
  const {event, invite, onChatPress} = props
  const {isHost, isRsvpKnown, rsvp, userId} = useEventViewer()
  const isConnected = useIsConnected()
  const joinRequirements = useJoinRequirements(props)
  const waitlist = useWaitlistState({event, userId})
  // Users who can't see the attendees only get the number of places.
  const {data: types} = useEventRegistrationTypesQuery(event.eventId ?? '')
  const isFull = types?.queue?.placesLeft === 0
  return (
    <PureEventAction
      rsvp={rsvp}
      event={event}
      invite={invite}
      // Offline, the button stays enabled, and the registration flow explains what is missing.
      isRsvpKnown={isRsvpKnown || !isConnected}
      isHost={isHost}
      onChatPress={onChatPress}
      priority={usePriorityAccessEvent({
        relation: joinRequirements.isInGroup ? 'member' : 'nonMember',
      })}
      userId={userId}
      waitlist={{...waitlist, hasWaitlist: waitlist.hasWaitlist || isFull}}
      joinRequirements={joinRequirements}
    />
  )
}

type PureEventActionProps = ViewerProps & {
  invite?: PersonalInvite | null
  isRsvpKnown?: boolean
  onChatPress: () => void
  priority: ReturnType<typeof usePriorityAccessEvent>
  joinRequirements: ReturnType<typeof useJoinRequirements>
}

export function PureEventAction({
  invite,
  isRsvpKnown = true,
  onChatPress,
  priority,
  joinRequirements,
  ...viewer
}: PureEventActionProps) {
  const {rsvp, event, isHost, waitlist} = viewer
  const [{isBilledLater, noteDialogVisible}, change] = useContext(ActiveEventContext)
  const bar = useBottomBar()
  const {bottom} = useSafeAreaInsets()
  const {t} = useTranslation()
  const going = rsvp?.going ?? RsvpStatus.NONE
  const state = useClock(now =>
    chooseEventAction({
      ...waitlist,
      ...joinRequirements,
      canRsvpNow: priority.canRsvpNow || !priority.isKnown,
      checkedIn: rsvp?.checkedIn ?? false,
      event,
      going,
      isBilledLater,
      isHost,
      now,
    }),
  )
  const hasEnded = useClock(now => now > eventEnd(event))
  const isAttending = IsPositiveRsvp(going) || isHost
  const registerButton = (
    <RsvpButton
      event={event}
      going={going}
      invite={invite}
      isRsvpKnown={isRsvpKnown}
      registrationTypeId={rsvp?.registrationTypeId}
      testID={TestId.Event_RsvpButton}
    />
  )
  const content: Record<EventActionState, () => ReactNode> = {
    [EventActionState.CHECKIN_AVAILABLE]: () => (
      <>
        {isRsvpKnown && <CheckInBanner rsvp={rsvp} userId={viewer.userId} />}
        <ButtonArea>
          {isAttending ? <EventChatButton onPress={onChatPress} /> : registerButton}
        </ButtonArea>
      </>
    ),
    [EventActionState.COLLAB]: () => (
      <>
        <ZorviBanner
          duration={10_000}
          key="collab"
          testID={TestId.EventAction_RsvpJoinGroupFirstBanner}
          text={t('events:joinGroupToRegister')}
        />
        <ButtonArea>
          <NewZorviButton
            disabled
            label={t('events:privateCollabEvent')}
            size="large"
            testID={TestId.Event_RsvpJoinGroupFirst}
          />
        </ButtonArea>
      </>
    ),
    [EventActionState.IDLE]: () => (
      <>
        <RsvpStatusBanner {...viewer} hasEnded={hasEnded && !isBilledLater} />
        <ButtonArea>
          {isAttending ? <EventChatButton onPress={onChatPress} /> : registerButton}
        </ButtonArea>
      </>
    ),
    [EventActionState.REQUIRES_APPROVAL_TO_JOIN]: () => (
      <JoinGroupAction joinRequirements={joinRequirements} />
    ),
    [EventActionState.REQUIRES_PAID_MEMBERSHIP]: () => (
      <JoinGroupAction joinRequirements={joinRequirements} />
    ),
    [EventActionState.REQUIRES_PRIORITY_ACCESS]: () => (
      <>
        <ZorviBanner
          Icon={ThumbsUp}
          duration={5000}
          key="priority"
          text={
            priority.durationTillCanRsvp
              ? t('events:priorityAccessAvailable', {duration: priority.durationTillCanRsvp})
              : t('events:signUpForPriorityAccess')
          }
        />
        <ButtonArea>
          <NewZorviButton
            label={priority.priorityAccessButtonLabel}
            onPress={priority.onPriorityAccessRequest}
            size="large"
            testID={TestId.EventAction_RequestPriorityAccess}
          />
        </ButtonArea>
      </>
    ),
    [EventActionState.REVIEW_ATTENDED_COLLAB_EVENT]: () => (
      <ButtonArea>
        <EventChatButton onPress={onChatPress} />
      </ButtonArea>
    ),
  }
  return (
    <View ref={bar} style={[styles.bar, {paddingBottom: bottom}]}>
      <PaywallVisibilityContextProvider>
        {content[state]()}
        {/* Outside the buttons, because it thanks the user after a purchase, when the button that opened it
            is gone. */}
        <PaywallContextualMenu communityId={joinRequirements.communityId} />
      </PaywallVisibilityContextProvider>
      {/* Outside the banners: check-in replaces them, and the user may be writing. */}
      <RsvpMessageDialog
        onDismiss={() => change({noteDialogVisible: false})}
        visible={noteDialogVisible}
      />
    </View>
  )
}

const ButtonArea = ({children}: {children: ReactNode}) => (
  <View style={styles.area}>{children}</View>
)

function JoinGroupAction({
  joinRequirements,
}: {
  joinRequirements: ReturnType<typeof useJoinRequirements>
}) {
  return (
    <ButtonArea>
      <JoinNowButton
        communityProfile={joinRequirements.profile}
        membership={joinRequirements.membership}
        testID={TestId.EventAction_JoinNowButton}
      />
    </ButtonArea>
  )
}

export function EventChatButton({onPress}: {onPress: () => void}) {
  const {t} = useTranslation()
  return (
    <NewZorviButton
      label={t('events:chat')}
      onPress={onPress}
      size="large"
      testID={TestId.EventAction_ChatButton}
    />
  )
}

const styles = StyleSheet.create({
  area: {
    alignSelf: 'center',
    maxWidth: StyleConstants.COLUMN,
    padding: StyleConstants.SPACING,
    width: '100%',
  },
  bar: {backgroundColor: NewPalette.bg, borderTopColor: NewPalette.grey[200], borderTopWidth: 1},
})
