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
  AllThreadsSelector,
  selectThreadMessagesLoaded,
  type ThreadsRootState,
} from '@/model/chat/threadsSelectors'
import {THREAD_TYPE_DIRECT, THREAD_TYPE_SUPPORT, ThreadTypeUtils} from '@/model/chat/threadTypes'
import {isEventGone, useEventQuery} from '@/model/events/queries/useEventQuery'
import {selectActiveUserIsAdminInCommunityId} from '@/model/members/memberSelectors'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import type {RootState} from '@/model/store/RootState'
import {OverlayContexts} from '@/ui/overlays/layers/overlayContexts'
import {useBatchMedia} from './photos/useBatchMedia'
import {useTakesPart} from './useTakesPart'
import {useThreadGroup} from './useThreadGroup'
import {useThreadInfoQuery} from './useThreadInfoQuery'
import {useThreadListeners} from './useThreadListeners'

type ProviderProps = {
  children: ReactNode
  /** The group within which it was opened, for conversations that the device does not hold yet. */
  communityId?: string
  threadId: string
}

/** Tells all inside about one conversation, and follows it. Another one begins anew. */
export function ChatScreenContextProvider(props: ProviderProps) {
  return <ProviderOfOneThread key={props.threadId} {...props} />
}

function ProviderOfOneThread({children, communityId: givenId = '', threadId}: ProviderProps) {
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const carryOthers = useContext(OverlayContexts)
  const userId = useSelector(selectActiveUserId)
  const thread = useSelector((state: ThreadsRootState) => AllThreadsSelector(state)[threadId])
  const isLoaded = useSelector(
    (state: ThreadsRootState) => selectThreadMessagesLoaded(state)[threadId] ?? false,
  )
  // Who sees an event holds its chat's record as well, and still may not be let into the chat.
  const isKnown = !!thread?.threadType && (isLoaded || !ThreadTypeUtils.IsEvent(thread.threadType))
  const lookup = useThreadInfoQuery({isHeld: isKnown, threadId, userId})
  const knownType = thread?.threadType || lookup.data?.threadType || ''
  const {error: eventError} = useEventQuery(threadId, ThreadTypeUtils.IsEvent(knownType))
  // The chat of an event ends with it, also for those who only looked in.
  const isGone = isEventGone(eventError)
  const threadType = isGone ? '' : knownType
  const threadSubType = thread?.threadSubType ?? ''
  const communityId = useThreadGroup(threadId, givenId)
  const isAdmin = useSelector((state: RootState) =>
    selectActiveUserIsAdminInCommunityId(state, communityId),
  )
  const joined = useTakesPart({communityId, threadId, threadType, userId})
  const scrollRef = useRef<ChatScroll>(null)
  const media = useBatchMedia({communityId, threadId, threadType, userId})
  useThreadListeners({
    communityId,
    isHeld: thread !== undefined,
    threadId,
    threadSubType,
    threadType,
    userId,
  })

  const value: ChatScreen = {
    ...media,
    communityId,
    hasPermission: !isGone && (isKnown || (lookup.data?.hasPermission ?? true)),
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
  const carry = (content: ReactNode) =>
    carryOthers(<ChatScreenContext value={value}>{content}</ChatScreenContext>)
  const screen = (
    <ChatScreenScrollContext value={scrollRef}>
      <ChatScreenContext value={value}>
        <OverlayContexts value={carry}>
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
