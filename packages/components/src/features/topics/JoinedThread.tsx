import BellOff from 'lucide-react-native/icons/bell-off'
import CalendarDays from 'lucide-react-native/icons/calendar-days'
import Pin from 'lucide-react-native/icons/pin'
import {memo, useContext, useEffect, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {GreenBadge} from '../../ui/badges/GreenBadge'
import {FadingPressable} from '../../ui/buttons/FadingPressable'
import {NewPalette} from '../../ui/look/palette'
import {StyleConstants} from '../../ui/look/styleConstants'
import {ZorviTypography} from '../../ui/text/ZorviTypography'
import {useTranslation} from '../../ui/translations/useTranslation'
import {AnalyticsEvent} from '../analytics/AnalyticsEvent'
import {useLoggingService} from '../analytics/LoggingContext'
import type {ThreadRecord} from '../chat/chatRecords'
import {getAbbreviatedLastActivityString} from '../chat/chatTimes'
import {ChatImage} from '../chat/images/ChatImage'
import {
  AllThreadLastActivityTimestampsSelector,
  AllThreadLastReadTimestampsSelector,
  AllThreadLastUserMessageTimestampsSelector,
  selectThreadNumUnreadMessages,
} from '../chat/threadsSelectors'
import {
  ChatSubType,
  THREAD_TYPE_DIRECT,
  THREAD_TYPE_GROUP,
  THREAD_TYPE_SUPPORT,
  ThreadTypeUtils,
} from '../chat/threadTypes'
import {selectAllEvents} from '../events/eventsSelectors'
import {HumanReadableDateAndTime} from '../events/rules/eventTexts'
import {NormalizedName} from '../events/rules/eventTimes'
import {CommunityContext} from '../groups/CommunityContext'
import {selectActiveCommunityIsSupportCommunity} from '../groups/communitiesSelectors'
import {useZorviNavigation} from '../navigation/useZorviNavigation'
import {threadNewMessageNotificationsEnabledSelector} from '../notifications/notificationSelectors'
import {PrivateBadge} from '../roles/pills/PrivateBadge'
import type {RootState} from '../store/RootState'
import {useAppDispatch} from '../store/useAppDispatch'

type JoinedThreadProps = {
  isNew?: boolean
  isPinned?: boolean
  joined?: boolean
  onLongPress?: (threadId: string) => void
  testID?: string
  thread: ThreadRecord
}

const useThreadState = (threadId: string, threadType: string) => ({
  activityAt: useSelector(AllThreadLastActivityTimestampsSelector)[threadId] ?? 0,
  event: useSelector(selectAllEvents)[threadId],
  isHeard: useSelector((state: RootState) =>
    threadNewMessageNotificationsEnabledSelector(state, threadId, threadType),
  ),
  readAt: useSelector(AllThreadLastReadTimestampsSelector)[threadId] ?? 0,
  unreadCount: useSelector(selectThreadNumUnreadMessages)[threadId] ?? 0,
  writtenAt: useSelector(AllThreadLastUserMessageTimestampsSelector)[threadId] ?? 0,
})

const useOpenThread = ({threadId = '', threadType = ''}: ThreadRecord) => {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const {communityId} = useContext(CommunityContext)
  const isSupportGroup = useSelector(selectActiveCommunityIsSupportCommunity)
  const isPrivate =
    threadType === THREAD_TYPE_DIRECT ||
    threadType === THREAD_TYPE_GROUP ||
    (threadType === THREAD_TYPE_SUPPORT && !isSupportGroup)
  return () => {
    logger.logEvent(AnalyticsEvent.INTERESTED_CONTENT_TAPPED, {threadId, threadType})
    if (isPrivate) dispatch(navigation.goToDirectChats_Chat(threadId, threadType))
    else dispatch(navigation.goToTopic({communityId, threadId, threadType}))
  }
}

/** One conversation in a list, with what is new in it. */
export const JoinedThread = memo(function JoinedThread(props: JoinedThreadProps) {
  const {isNew = false, isPinned = false, joined = false, onLongPress, testID, thread} = props
  const {creationTimestamp = 0, name = '', threadId = '', threadSubType, threadType = ''} = thread
  const state = useThreadState(threadId, threadType)
  const open = useOpenThread(thread)
  const {t} = useTranslation()
  const isEvent = ThreadTypeUtils.IsEvent(threadType)
  if (isEvent && state.activityAt === 0) return null

  const isRead = state.readAt >= state.writtenAt
  const isCanceled = isEvent && state.event?.canceled === true
  const isConnection =
    state.writtenAt === 0 &&
    (threadSubType === ChatSubType.CONTACT || threadSubType === ChatSubType.INVITE_ACCEPTED)
  const connection =
    threadSubType === ChatSubType.INVITE_ACCEPTED
      ? t('topics:chatSubheaderForInvite')
      : t('topics:chatSubheaderForContact')
  const eventTime = isEvent && state.event?.timestamp
  return (
    <FadingPressable
      onLongPress={onLongPress && (() => onLongPress(threadId))}
      onPress={open}
      role="button"
      style={[styles.row, isCanceled && styles.canceled]}
      testID={testID}
    >
      <ChatImage size={50} thread={thread} />
      <View style={styles.texts}>
        <ZorviTypography
          color={isRead ? NewPalette.grey[950] : NewPalette.fg}
          numberOfLines={1}
          variant={isRead ? 'body1-regular' : 'body1-semibold'}
        >
          {isCanceled ? NormalizedName(state.event) : name}
        </ZorviTypography>
        {isConnection ? (
          <SubLine text={connection} />
        ) : eventTime ? (
          <View style={styles.line}>
            <CalendarDays color={NewPalette.grey[500]} size={16} />
            <SubLine text={HumanReadableDateAndTime(eventTime, undefined, state.event?.timezone)} />
          </View>
        ) : (
          <PrivateBadge visible={threadSubType === ChatSubType.PRIVATE} />
        )}
      </View>
      {isPinned && <Pin color={NewPalette.grey[500]} size={20} />}
      <RowBadge
        activityAt={isConnection ? 0 : Math.max(creationTimestamp, state.activityAt)}
        isMuted={joined && !state.isHeard}
        isNew={isNew}
        isRead={isRead}
        unreadCount={joined ? state.unreadCount : 0}
      />
    </FadingPressable>
  )
})

const SubLine = ({text}: {text: string}) => (
  <ZorviTypography color={NewPalette.grey[500]} numberOfLines={1} variant="body2-regular">
    {text}
  </ZorviTypography>
)

type RowBadgeProps = {
  activityAt: number
  isMuted: boolean
  isNew: boolean
  isRead: boolean
  unreadCount: number
}

function RowBadge({activityAt, isMuted, isNew, isRead, unreadCount}: RowBadgeProps) {
  if (isNew) {
    return isRead ? null : (
      <GreenBadge backgroundColor={NewPalette.primary.base} size="small" value="New" />
    )
  }
  if (!isMuted && unreadCount === 0) return <LastActiveBubble timestamp={activityAt} />
  return (
    <View style={styles.line}>
      {isMuted && <BellOff color={NewPalette.grey[500]} size={20} />}
      {unreadCount > 0 && (
        <GreenBadge size="small" value={unreadCount >= 100 ? '99+' : unreadCount} />
      )}
    </View>
  )
}

/** How long ago something happened, which stays true while it is looked at. */
export function LastActiveBubble({timestamp}: {timestamp: number}) {
  const [now, setNow] = useState(() => Date.now())
  useEffect(() => {
    const timer = setInterval(() => setNow(Date.now()), 60_000)
    return () => clearInterval(timer)
  }, [])
  const text = getAbbreviatedLastActivityString(Math.max(now, timestamp), timestamp)
  return text ? (
    <ZorviTypography color={NewPalette.grey[500]} variant="caption-regular">
      {text}
    </ZorviTypography>
  ) : null
}

const styles = StyleSheet.create({
  canceled: {opacity: 0.5},
  line: {alignItems: 'center', flexDirection: 'row', gap: 6},
  row: {
    alignItems: 'center',
    flexDirection: 'row',
    gap: 12,
    minHeight: 69,
    paddingHorizontal: StyleConstants.SPACING,
    paddingVertical: 8,
  },
  texts: {flex: 1, gap: 2},
})
