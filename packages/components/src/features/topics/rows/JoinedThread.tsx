import BellOff from 'lucide-react-native/icons/bell-off'
import CalendarDays from 'lucide-react-native/icons/calendar-days'
import CalendarX from 'lucide-react-native/icons/calendar-x'
import Pin from 'lucide-react-native/icons/pin'
import {memo} from 'react'
import {StyleSheet, View} from 'react-native'
import {shallowEqual, useSelector} from 'react-redux'
import {ChatImage} from '@/features/chat/images/ChatImage'
import {PrivateBadge} from '@/features/roles/pills/PrivateBadge'
import type {ThreadRecord} from '@/model/chat/chatRecords'
import {
  AllThreadLastActivityTimestampsSelector,
  AllThreadLastReadTimestampsSelector,
  AllThreadLastUserMessageTimestampsSelector,
  selectThreadNumUnreadMessages,
} from '@/model/chat/threadsSelectors'
import {ChatSubType, ThreadTypeUtils} from '@/model/chat/threadTypes'
import {selectEvent} from '@/model/events/eventsSelectors'
import {useEventQuery} from '@/model/events/queries/useEventQuery'
import {HumanReadableDateAndTime} from '@/model/events/rules/eventTexts'
import {NormalizedName} from '@/model/events/rules/eventTimes'
import {threadNewMessageNotificationsEnabledSelector} from '@/model/notifications/notificationSelectors'
import type {RootState} from '@/model/store/RootState'
import {useDeviceTimezone} from '@/model/time/useClock'
import {useTranslation} from '@/translations/useTranslation'
import {GreenBadge} from '@/ui/badges/GreenBadge'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {LastActiveBubble} from './LastActiveBubble'
import {useGroupChatMembers, useUnreadListeners} from './rowListeners'
import {useIsRowInView} from './rowsInView'
import {useOpenThread} from './useOpenThread'

type JoinedThreadProps = {
  isNew?: boolean
  isPinned?: boolean
  joined?: boolean
  onLongPress?: (threadId: string) => void
  testID?: string
  thread: ThreadRecord
}

/** Selects only what the row shows, so that it doesn't rerender for messages elsewhere. */
const useThreadState = ({threadId = '', threadType = ''}: ThreadRecord) =>
  useSelector(
    (state: RootState) => ({
      activityAt: AllThreadLastActivityTimestampsSelector(state)[threadId] ?? 0,
      event: ThreadTypeUtils.IsEvent(threadType) ? selectEvent(state, threadId) : undefined,
      areNotificationsOn: threadNewMessageNotificationsEnabledSelector(state, threadId, threadType),
      readAt: AllThreadLastReadTimestampsSelector(state)[threadId] ?? 0,
      unreadCount: selectThreadNumUnreadMessages(state)[threadId] ?? 0,
      writtenAt: AllThreadLastUserMessageTimestampsSelector(state)[threadId] ?? 0,
    }),
    shallowEqual,
  )

/** A conversation in a list. */
export const JoinedThread = memo(function JoinedThread(props: JoinedThreadProps) {
  const {isNew = false, isPinned = false, joined = false, onLongPress, testID, thread} = props
  const {creationTimestamp = 0, name = '', threadId = '', threadSubType, threadType = ''} = thread
  const state = useThreadState(thread)
  const open = useOpenThread(thread)
  const isInView = useIsRowInView(threadId)
  const isEvent = ThreadTypeUtils.IsEvent(threadType)
  const isRead = state.readAt >= state.writtenAt
  useUnreadListeners(thread, isInView && !isRead && (joined || isNew || isEvent))
  useGroupChatMembers(thread, isInView)
  useEventQuery(threadId, isEvent && isInView)
  if (isEvent && state.activityAt === 0) return null

  const isCanceled = isEvent && state.event?.canceled === true
  const isConnection =
    state.writtenAt === 0 &&
    (threadSubType === ChatSubType.CONTACT || threadSubType === ChatSubType.INVITE_ACCEPTED)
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
          <ConnectionLine threadSubType={threadSubType} />
        ) : isEvent && state.event?.timestamp ? (
          <EventTime
            isCanceled={isCanceled}
            timestamp={state.event.timestamp}
            timezone={state.event.timezone}
          />
        ) : (
          <PrivateBadge visible={threadSubType === ChatSubType.PRIVATE} />
        )}
      </View>
      {isPinned && <Pin color={NewPalette.grey[500]} size={24} />}
      <RowBadge
        activityAt={isConnection ? 0 : Math.max(creationTimestamp, state.activityAt)}
        isMuted={joined && !state.areNotificationsOn}
        isNew={isNew}
        isRead={isRead}
        unreadCount={joined ? state.unreadCount : 0}
      />
    </FadingPressable>
  )
})

const SubLine = ({text}: {text: string}) => (
  <ZorviTypography
    allowFontScaling={false}
    color={NewPalette.grey[990]}
    numberOfLines={1}
    style={styles.subLine}
    variant="body2-regular"
  >
    {text}
  </ZorviTypography>
)

function ConnectionLine({threadSubType}: {threadSubType?: string}) {
  const {t} = useTranslation()
  const isByInvite = threadSubType === ChatSubType.INVITE_ACCEPTED
  return (
    <SubLine
      text={t(isByInvite ? 'topics:chatSubheaderForInvite' : 'topics:chatSubheaderForContact')}
    />
  )
}

type EventTimeProps = {isCanceled: boolean; timestamp: number; timezone?: string}

function EventTime({isCanceled, timestamp, timezone}: EventTimeProps) {
  const viewerZone = useDeviceTimezone()
  const Icon = isCanceled ? CalendarX : CalendarDays
  return (
    <View style={styles.line}>
      <View style={[styles.mark, isCanceled && styles.canceledMark]}>
        <Icon color={NewPalette.bg} size={10} />
      </View>
      <SubLine text={HumanReadableDateAndTime(timestamp, viewerZone, timezone)} />
    </View>
  )
}

type RowBadgeProps = {
  activityAt: number
  isMuted: boolean
  isNew: boolean
  isRead: boolean
  unreadCount: number
}

function RowBadge({activityAt, isMuted, isNew, isRead, unreadCount}: RowBadgeProps) {
  const {t} = useTranslation()
  if (isNew) {
    return isRead ? null : (
      <GreenBadge backgroundColor={NewPalette.primary.base} size="small" value={t('topics:new')} />
    )
  }
  if (!isMuted && unreadCount === 0) return <LastActiveBubble timestamp={activityAt} />
  return (
    <View style={styles.line}>
      {isMuted && (
        <View accessibilityLabel={t('chats:notificationsDisabled')}>
          <BellOff color="#999999" size={24} />
        </View>
      )}
      {unreadCount > 0 && (
        <GreenBadge
          accessibilityLabel={`${t('chats:newMessages')}: ${unreadCount}`}
          size="small"
          value={unreadCount >= 100 ? '99+' : unreadCount}
        />
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  canceled: {opacity: 0.5},
  canceledMark: {backgroundColor: NewPalette.error.base},
  line: {...ViewStyles.Row, gap: 8},
  mark: {
    alignItems: 'center',
    backgroundColor: NewPalette.grey[950],
    borderRadius: 4,
    height: 16,
    justifyContent: 'center',
    width: 16,
  },
  row: {
    ...ViewStyles.Row,
    gap: 12,
    minHeight: 69,
    paddingHorizontal: StyleConstants.SPACING,
    paddingVertical: 8,
  },
  subLine: {flexShrink: 1},
  texts: {flex: 1, gap: 2},
})
