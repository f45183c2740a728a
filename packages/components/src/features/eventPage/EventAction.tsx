import Armchair from 'lucide-react-native/icons/armchair'
import CircleCheck from 'lucide-react-native/icons/circle-check'
import CircleX from 'lucide-react-native/icons/circle-x'
import Pencil from 'lucide-react-native/icons/pencil'
import Star from 'lucide-react-native/icons/star'
import ThumbsUp from 'lucide-react-native/icons/thumbs-up'
import Watch from 'lucide-react-native/icons/watch'
import X from 'lucide-react-native/icons/x'
import {type ReactNode, useContext, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {useSelector} from 'react-redux'
import {NewZorviButton} from '../../ui/buttons/NewZorviButton'
import {useDelayedIndicator} from '../../ui/buttons/useDelayedIndicator'
import {useBottomBar} from '../../ui/layout/bottomBars'
import {NewPalette} from '../../ui/look/palette'
import {StyleConstants} from '../../ui/look/styleConstants'
import {NewZorviDialog} from '../../ui/overlays/NewZorviDialog'
import {useShowSnackbar} from '../../ui/overlays/useShowSnackbar'
import {useZorviDialogState} from '../../ui/overlays/useZorviDialogState'
import {TestId} from '../../ui/testIds/TestId'
import {useTranslation} from '../../ui/translations/useTranslation'
import {AnalyticsEvent} from '../analytics/AnalyticsEvent'
import {useLoggingService} from '../analytics/LoggingContext'
import {selectActiveUserCommunityIds} from '../auth/userSettingsSelectors'
import {ActiveEventContext} from '../events/activeEvent/ActiveEventContext'
import {
  type EventAttendanceRecord,
  eventEnd,
  type EventRecord,
  IsPositiveRsvp,
  RsvpStatus,
} from '../events/eventRecords'
import {FirebaseRemoveRsvp} from '../events/EventsFirebase'
import {CommunityIds} from '../events/rules/eventRights'
import {useWaitlistState} from '../events/useWaitlistState'
import {GroupMembership} from '../groups/join/GroupMembership'
import {JoinNowButton} from '../groups/join/JoinNowButton'
import {useGroupMembership} from '../groups/join/useGroupMembership'
import {selectCommunityMember} from '../groups/communitiesSelectors'
import {useCommunityProfile} from '../groups/useCommunityProfile'
import type {PersonalInvite} from '../invites/personalInvite'
import {useZorviNavigation} from '../navigation/useZorviNavigation'
import {CommunityProfileUtils} from '../payments/CommunityProfileUtils'
import {PaywallContextualMenu} from '../payments/paywall/PaywallContextualMenu'
import {PaywallVisibilityContextProvider} from '../payments/paywall/PaywallVisibilityContext'
import {selectStripeUser} from '../payments/stripeSelectors'
import {RegistrationFlow} from '../registration/RegistrationFlow'
import type {RootState} from '../store/RootState'
import {selectIsZorviAdmin} from '../store/uiSelectors'
import {useAppDispatch} from '../store/useAppDispatch'
import {ZorviBanner, type ZorviBannerProps} from './ZorviBanner'
import {checkInLead, chooseEventAction, EventActionState} from './eventActionState'
import {RsvpButton} from './RsvpButton'
import {useClock} from './useClock'
import {useEventViewer} from './useEventViewer'
import {usePriorityAccessEvent} from './usePriorityAccessEvent'
import {useUpdateCheckIn} from './useUpdateCheckIn'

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

/** What the event's group asks of those who are not in it yet. */
const useWayIntoGroup = ({context, event, invite}: BarProps) => {
  const communityId = event.communityId ?? ''
  const communityIds = useSelector(selectActiveUserCommunityIds)
  const isStaff = useSelector(selectIsZorviAdmin)
  const membership = useGroupMembership(communityId)
  const profile = useCommunityProfile(communityId)
  const {communityState, userId} = useEventViewer()
  const member = useSelector((state: RootState) =>
    selectCommunityMember(state, communityId, userId),
  )
  const stripeUser = useSelector(selectStripeUser)
  const role = communityState?.communityRoles?.find(({id}) => id === invite?.roleId)
  return {
    communityId,
    isAdmin: !!profile?.leadUserIds?.[userId],
    isInGroup: membership === GroupMembership.MEMBER,
    isMemberOrCollabMember:
      CommunityIds(event).some(id => communityIds.includes(id)) ||
      (isStaff && context !== 'publicEvent'),
    membership,
    profile,
    requiresManualApprovalToJoin: profile?.newMemberApprovalPolicy === 'manual',
    requiresPaidMembership: CommunityProfileUtils.RequiresMembershipToJoin({
      communityProfile: profile,
      invite,
      member,
      role,
      stripeUser,
    }),
  }
}

function EventActionBar(props: BarProps) {
  const {event, invite, onChatPress} = props
  const {answer, isHost, userId} = useEventViewer()
  const way = useWayIntoGroup(props)
  return (
    <PureEventAction
      answer={answer}
      event={event}
      invite={invite}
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

/** The viewer, and where they stand with the event. */
type ViewerProps = {
  answer?: EventAttendanceRecord
  event: EventRecord
  isHost: boolean
  userId: string
  waitlist: Pick<
    ReturnType<typeof useWaitlistState>,
    'hasWaitlist' | 'isWaitlisted' | 'waitlistPosition'
  >
}

type PureEventActionProps = ViewerProps & {
  invite?: PersonalInvite | null
  onChatPress: () => void
  priority: ReturnType<typeof usePriorityAccessEvent>
  way: ReturnType<typeof useWayIntoGroup>
}

export function PureEventAction({
  invite,
  onChatPress,
  priority,
  way,
  ...viewer
}: PureEventActionProps) {
  const {answer, event, isHost, waitlist} = viewer
  const now = useClock([(event.timestamp ?? 0) - checkInLead, eventEnd(event)])
  const bar = useBottomBar()
  const {bottom} = useSafeAreaInsets()
  const {t} = useTranslation()
  const going = answer?.going ?? RsvpStatus.NONE
  const state = chooseEventAction({
    ...waitlist,
    ...way,
    canRsvpNow: priority.canRsvpNow || !priority.isKnown,
    checkedIn: answer?.checkedIn ?? false,
    event,
    going,
    isHost,
    now,
  })
  const comes = IsPositiveRsvp(going) || isHost
  const register = (
    <RsvpButton
      event={event}
      going={going}
      invite={invite}
      registrationTypeId={answer?.registrationTypeId}
      testID={TestId.Event_RsvpButton}
    />
  )
  const content: Record<EventActionState, () => ReactNode> = {
    [EventActionState.CHECKIN_AVAILABLE]: () => (
      <>
        <CheckInBanner answer={answer} userId={viewer.userId} />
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
        <StatusBanner {...viewer} hasEnded={now > eventEnd(event)} />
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

function CheckInBanner({answer, userId}: Pick<ViewerProps, 'answer' | 'userId'>) {
  const {busy, onCheckIn} = useUpdateCheckIn({activeUserAttendance: answer, userId})
  const isSpinning = useDelayedIndicator(busy)
  const {t} = useTranslation()
  const hasDeclined =
    answer?.going === RsvpStatus.INTERESTED || answer?.going === RsvpStatus.NOT_GOING
  return (
    <ZorviBanner
      Icon={CircleCheck}
      displayLinkBelow={hasDeclined}
      key="checkIn"
      link={t('events:checkInNow')}
      loading={isSpinning}
      note={answer?.going ? (answer.message ?? '') : undefined}
      onPress={busy ? undefined : onCheckIn}
      testID={TestId.EventAction_CheckinBanner}
      text={t(hasDeclined ? 'events:toAccessCheckin' : 'events:checkinAvailable')}
    />
  )
}

const useRsvpText = ({answer, event, waitlist}: ViewerProps) => {
  const {isWaitlisted, waitlistPosition} = waitlist
  const {t} = useTranslation()
  const {going, registrationTypeId = ''} = answer ?? {}
  const name = event.registrationTypes?.[registrationTypeId]?.name ?? ''
  if (isWaitlisted) {
    return {
      Icon: Watch,
      text: name
        ? t('events:rsvpWaitlistedWithRegistrationType', {name})
        : t('events:onWaitlistCount', {count: waitlistPosition}),
    }
  }
  switch (going) {
    case RsvpStatus.GOING:
      return {
        Icon: CircleCheck,
        text: name
          ? t('events:rsvpConfirmedWithRegistrationType', {name})
          : t('events:rsvpYouAreGoing'),
      }
    case RsvpStatus.INTERESTED:
      return {Icon: Star, text: t('events:rsvpYouAreInterested')}
    case RsvpStatus.NOT_GOING:
      return {Icon: CircleX, text: t('events:rsvpYouAreNotGoing')}
    default:
      return null
  }
}

function StatusBanner({hasEnded, ...viewer}: ViewerProps & {hasEnded: boolean}) {
  const {answer, event, isHost, userId} = viewer
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const status = useRsvpText(viewer)
  const {t} = useTranslation()
  const [isUpdating, update, close] = useZorviDialogState()
  const note = answer?.message ?? ''

  const describe = (): ZorviBannerProps | null => {
    if (isHost) {
      return {Icon: Armchair, testID: TestId.EventAction_Hosting, text: t('events:youAreHosting')}
    }
    if (answer?.checkedIn) {
      return {
        Icon: CircleCheck,
        link: t('events:viewCheckeIns'),
        note,
        onPress: () => {
          logger.logEvent(AnalyticsEvent.CheckInCountPressed, {context: 'eventActionBanner'})
          dispatch(navigation.goToUserProfile({contextCommunityId: event.communityId, userId}))
        },
        testID: TestId.EventAction_CheckedIn,
        text: t('events:rsvpCheckedIn'),
      }
    }
    if (!status || hasEnded) return null
    return {
      ...status,
      link: t('events:rsvpUpdate'),
      note,
      onPress: update,
      testID: TestId.Event_RsvpText,
    }
  }
  const banner = describe()
  return (
    <>
      {banner && <ZorviBanner {...banner} key={banner.testID} />}
      <UpdateRegistrationDialog onDismiss={close} userId={userId} visible={isUpdating} />
    </>
  )
}

function UpdateRegistrationDialog({
  onDismiss,
  userId,
  visible,
}: {
  onDismiss: () => void
  userId: string
  visible: boolean
}) {
  const logger = useLoggingService()
  const showSnackbar = useShowSnackbar()
  const [{eventId, hasAlreadyPaid, registrationTypes}, change] = useContext(ActiveEventContext)
  const {t} = useTranslation()
  const [isCanceling, setIsCanceling] = useState(false)
  const [onlyType, ...others] = registrationTypes
  const hasNothingToEdit = !!onlyType && others.length === 0 && !onlyType.guestSettings

  const cancel = async () => {
    logger.logEvent(AnalyticsEvent.Event_CancelRegistration, {eventId})
    setIsCanceling(true)
    try {
      const {data} = await FirebaseRemoveRsvp(logger, {eventId, userId})
      if (data?.error) throw new Error(data.error)
      onDismiss()
    } catch (error) {
      logger.logError(error, 'removing RSVP for event', {eventId, userId})
      showSnackbar({text: t('shared:genericError'), variant: 'danger'})
    }
    setIsCanceling(false)
  }
  return (
    <NewZorviDialog
      actions={null}
      body={hasAlreadyPaid ? t('events:cannotCancelRegistration') : undefined}
      dismissable={!isCanceling}
      onDismiss={onDismiss}
      title={t('events:rsvpUpdateRegistration')}
      visible={visible}
    >
      <View style={styles.choices}>
        <NewZorviButton
          IconLeft={Pencil}
          disabled={hasNothingToEdit || isCanceling}
          label={t('events:rsvpEditRegistration')}
          mode="outlined"
          onPress={() => {
            logger.logEvent(AnalyticsEvent.Event_EditRegistration, {eventId})
            onDismiss()
            change({showRegistrationFlow: true})
          }}
          size="large"
          testID={TestId.EventAction_EditRegistration}
        />
        <NewZorviButton
          IconLeft={X}
          busy={isCanceling}
          color={NewPalette.error.base}
          disabled={hasAlreadyPaid}
          label={t('events:rsvpCancelRegistration')}
          mode="outlined"
          onPress={() => void cancel()}
          size="large"
          testID={TestId.EventAction_CancelRegistration}
        />
      </View>
    </NewZorviDialog>
  )
}

const styles = StyleSheet.create({
  area: {alignSelf: 'center', maxWidth: 500, padding: StyleConstants.SPACING, width: '100%'},
  bar: {backgroundColor: NewPalette.bg, borderTopColor: NewPalette.grey[200], borderTopWidth: 1},
  choices: {gap: 12, marginTop: 12},
})
