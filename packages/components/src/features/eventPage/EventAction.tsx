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
import {RsvpButton} from './RsvpButton'
import {RsvpStatusBanner, type ViewerProps} from './RsvpStatusBanner'
import {usePriorityAccessEvent} from './usePriorityAccessEvent'
import {useWayIntoGroup} from './useWayIntoGroup'
import {ZorviBanner} from './ZorviBanner'

type EventActionProps = {
  context?: 'memberEvent' | 'publicEvent'
  invite?: PersonalInvite | null
  onChatPress: () => void
}

/** What the viewer can do next about the event. */
export function EventAction(props: EventActionProps) {
  const [{event, showRegistrationFlow}, change] = useContext(ActiveEventContext)
  // Who is registering just then is told by the answer, and keeps what they typed until it comes.
  if (!event || (event.canceled && !showRegistrationFlow)) return null
  return (
    <>
      {!event.canceled && <EventActionBar {...props} event={event} />}
      {/* Outlives the bar's states: an answer arrives while the flow is still open. */}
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
  const {answer, isAnswerKnown, isHost, userId} = useEventViewer()
  const isConnected = useIsConnected()
  const way = useWayIntoGroup(props)
  return (
    <PureEventAction
      answer={answer}
      event={event}
      invite={invite}
      // Without a line the registration says why it can't begin.
      isAnswerKnown={isAnswerKnown || !isConnected}
      isHost={isHost}
      onChatPress={onChatPress}
      priority={usePriorityAccessEvent({
        relation: way.isInGroup ? 'member' : 'nonMember',
      })}
      userId={userId}
      waitlist={useWaitlistState({event, userId})}
      way={way}
    />
  )
}

type PureEventActionProps = ViewerProps & {
  invite?: PersonalInvite | null
  isAnswerKnown?: boolean
  onChatPress: () => void
  priority: ReturnType<typeof usePriorityAccessEvent>
  way: ReturnType<typeof useWayIntoGroup>
}

export function PureEventAction({
  invite,
  isAnswerKnown = true,
  onChatPress,
  priority,
  way,
  ...viewer
}: PureEventActionProps) {
  const {answer, event, isHost, waitlist} = viewer
  const [{isBilledLater}] = useContext(ActiveEventContext)
  const bar = useBottomBar()
  const {bottom} = useSafeAreaInsets()
  const {t} = useTranslation()
  const going = answer?.going ?? RsvpStatus.NONE
  const state = useClock(now =>
    chooseEventAction({
      ...waitlist,
      ...way,
      canRsvpNow: priority.canRsvpNow || !priority.isKnown,
      checkedIn: answer?.checkedIn ?? false,
      event,
      going,
      isBilledLater,
      isHost,
      now,
    }),
  )
  const hasEnded = useClock(now => now > eventEnd(event))
  const comes = IsPositiveRsvp(going) || isHost
  const register = (
    <RsvpButton
      event={event}
      going={going}
      invite={invite}
      isAnswerKnown={isAnswerKnown}
      registrationTypeId={answer?.registrationTypeId}
      testID={TestId.Event_RsvpButton}
    />
  )
  const content: Record<EventActionState, () => ReactNode> = {
    [EventActionState.CHECKIN_AVAILABLE]: () => (
      <>
        {isAnswerKnown && <CheckInBanner answer={answer} userId={viewer.userId} />}
        <Area>{comes ? <EventChatButton onPress={onChatPress} /> : register}</Area>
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
        <Area>
          <NewZorviButton
            disabled
            label={t('events:privateCollabEvent')}
            size="large"
            testID={TestId.Event_RsvpJoinGroupFirst}
          />
        </Area>
      </>
    ),
    [EventActionState.IDLE]: () => (
      <>
        <RsvpStatusBanner {...viewer} hasEnded={hasEnded && !isBilledLater} />
        <Area>{comes ? <EventChatButton onPress={onChatPress} /> : register}</Area>
      </>
    ),
    [EventActionState.REQUIRES_APPROVAL_TO_JOIN]: () => <JoinFirst way={way} />,
    [EventActionState.REQUIRES_PAID_MEMBERSHIP]: () => <JoinFirst way={way} />,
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
        <Area>
          <NewZorviButton
            label={priority.priorityAccessButtonLabel}
            onPress={priority.onPriorityAccessRequest}
            size="large"
            testID={TestId.EventAction_RequestPriorityAccess}
          />
        </Area>
      </>
    ),
    [EventActionState.REVIEW_ATTENDED_COLLAB_EVENT]: () => (
      <Area>
        <EventChatButton onPress={onChatPress} />
      </Area>
    ),
  }
  return (
    <View ref={bar} style={[styles.bar, {paddingBottom: bottom}]}>
      <PaywallVisibilityContextProvider>
        {content[state]()}
        {/* Outlives the button that opened it: whoever has bought a membership is thanked. */}
        <PaywallContextualMenu communityId={way.communityId} />
      </PaywallVisibilityContextProvider>
    </View>
  )
}

const Area = ({children}: {children: ReactNode}) => <View style={styles.area}>{children}</View>

function JoinFirst({way}: {way: ReturnType<typeof useWayIntoGroup>}) {
  return (
    <Area>
      <JoinNowButton
        communityProfile={way.profile}
        membership={way.membership}
        testID={TestId.EventAction_JoinNowButton}
      />
    </Area>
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
