import {type ReactNode, useContext, useRef} from 'react'
import {useSelector} from 'react-redux'
import {ActiveEventContextProvider} from '@/features/events/activeEvent/ActiveEventContextProvider'
import {CommunityContextProvider} from '@/features/groups/CommunityContextProvider'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {
  type ChatScreen,
  ChatScreenContext,
  ChatScreenScrollContext,
  type ChatScroll,
} from '@/model/chat/ChatScreenContext'
import {
  AllThreadMessagesSelector,
  AllThreadsSelector,
  type ThreadsRootState,
} from '@/model/chat/threadsSelectors'
import {THREAD_TYPE_DIRECT, THREAD_TYPE_SUPPORT, ThreadTypeUtils} from '@/model/chat/threadTypes'
import {isEventGone, useEventQuery} from '@/model/events/queries/useEventQuery'
import {selectActiveUserIsAdminInCommunityId} from '@/model/members/memberSelectors'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import type {RootState} from '@/model/store/RootState'
import {OverlayContexts} from '@/ui/overlays/layers/overlayContexts'
import {useBatchMedia} from './photos/useBatchMedia'
import {useHasJoined} from './useHasJoined'
import {useThreadCommunityId} from './useThreadCommunityId'
import {useThreadInfoQuery} from './useThreadInfoQuery'
import {useThreadListeners} from './useThreadListeners'

type ProviderProps = {
  children: ReactNode
  /** The group from which the conversation was opened, for conversations that haven't loaded yet. */
  communityId?: string
  threadId: string
}

/**
 * Provides the conversation to its screen and attaches its listeners. The key resets all state when the
 * conversation changes.
 */
export function ChatScreenContextProvider(props: ProviderProps) {
  return <ThreadProvider key={props.threadId} {...props} />
}

function ThreadProvider({children, communityId: routeCommunityId = '', threadId}: ProviderProps) {
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const wrapInOuterContexts = useContext(OverlayContexts)
  const userId = useSelector(selectActiveUserId)
  const thread = useSelector((state: ThreadsRootState) => AllThreadsSelector(state)[threadId])
  // Not `selectThreadMessagesLoaded`, which stays true when the user leaves the group and the messages are removed.
  const isLoaded = useSelector(
    (state: ThreadsRootState) => AllThreadMessagesSelector(state)[threadId] !== undefined,
  )
  // The chat record of an event loads for everybody who sees the event, but only attendees may read the
  // messages.
  const isKnown = !!thread?.threadType && (isLoaded || !ThreadTypeUtils.IsEvent(thread.threadType))
  const lookup = useThreadInfoQuery({isKnown, threadId, userId})
  const knownType = thread?.threadType || lookup.data?.threadType || ''
  const {error: eventError} = useEventQuery(threadId, ThreadTypeUtils.IsEvent(knownType))
  // The chat of a deleted event is no longer accessible.
  const isEventDeleted = isEventGone(eventError)
  const threadType = isEventDeleted ? '' : knownType
  const threadSubType = thread?.threadSubType ?? ''
  const communityId = useThreadCommunityId(threadId, routeCommunityId)
  const isAdmin = useSelector((state: RootState) =>
    selectActiveUserIsAdminInCommunityId(state, communityId),
  )
  const joined = useHasJoined({communityId, threadId, threadType, userId})
  const scrollRef = useRef<ChatScroll>(null)
  const media = useBatchMedia({communityId, threadId, threadType, userId})
  useThreadListeners({
    communityId,
    isLoaded: thread !== undefined,
    threadId,
    threadSubType,
    threadType,
    userId,
  })

  const value: ChatScreen = {
    ...media,
    communityId,
    hasPermission: !isEventDeleted && (isKnown || (lookup.data?.hasPermission ?? true)),
    isAdmin,
    isLookupFailed: lookup.isError && !threadType,
    joined,
    onUserPress: pressedId => {
      logger.logEvent(AnalyticsEvent.MEMBER_PROFILE_TAPPED, {context: 'chat'})
      const disableChat = threadType === THREAD_TYPE_SUPPORT || threadType === THREAD_TYPE_DIRECT
      navigation.goToUserProfile({
        contextCommunityId: communityId,
        disableChat,
        userId: pressedId,
      })
    },
    retryLookup: () => void lookup.refetch(),
    thread,
    threadId,
    threadSubType,
    threadType,
    userId,
  }
  const wrapOverlay = (content: ReactNode) =>
    wrapInOuterContexts(<ChatScreenContext value={value}>{content}</ChatScreenContext>)
  const screen = (
    <ChatScreenScrollContext value={scrollRef}>
      <ChatScreenContext value={value}>
        <OverlayContexts value={wrapOverlay}>
          <CommunityContextProvider communityId={communityId}>{children}</CommunityContextProvider>
        </OverlayContexts>
      </ChatScreenContext>
    </ChatScreenScrollContext>
  )
  return ThreadTypeUtils.IsEvent(threadType) ? (
    <ActiveEventContextProvider eventId={threadId}>{screen}</ActiveEventContextProvider>
  ) : (
    screen
  )
}
