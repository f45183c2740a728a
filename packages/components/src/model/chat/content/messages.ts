import {startPerformanceSpan} from '@/model/analytics/services/errorReporting'
import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {createSessionCheck, ThreadListeners} from '@/model/data/database/Listeners'
import {loadAndSubscribe} from '@/model/data/database/loadAndSubscribe'
import type {AppThunk} from '@/model/store/thunk'
import type {MessageRecord, ThreadRecord} from '../chatRecords'
import {
  ACTION_ADD_MESSAGE_UNSORTED,
  ACTION_BULK_ADD_MESSAGES,
  ACTION_COMPACT_THREAD,
  ACTION_START_LOADING_MORE_MESSAGES,
  LoadingMoreMessagesFailed,
} from '../threadsActions'
import {
  AllThreadMessagesSelector,
  selectThreadJoinedAtTimestamps,
  selectThreadLoadedMessagesLatestTimestamp,
  type ThreadsRootState,
} from '../threadsSelectors'
import {
  ChatSubType,
  GetUserChatStateCollection,
  THREAD_TYPE_BENEFIT,
  THREAD_TYPE_COMMUNITY_V2,
  THREAD_TYPE_DIRECT,
  THREAD_TYPE_EVENT_V2,
  THREAD_TYPE_SUPPORT,
  ThreadTypeUtils,
} from '../threadTypes'

const pageSize = 100

type Messages = Record<string, MessageRecord>

const openTypes: readonly string[] = [
  THREAD_TYPE_BENEFIT,
  THREAD_TYPE_DIRECT,
  THREAD_TYPE_EVENT_V2,
  THREAD_TYPE_SUPPORT,
]

/** Whether new members can read messages from before they joined. */
export const loadEntireChatHistory = (threadType: string, threadSubType = '') =>
  openTypes.includes(threadType) ||
  (threadType === THREAD_TYPE_COMMUNITY_V2 && threadSubType !== ChatSubType.PRIVATE)

/**
 * The time from which the user may read messages. Undefined if that depends on when they joined and
 * the chat state isn't loaded yet.
 */
export const findHistoryStart = (
  state: ThreadsRootState,
  {threadId = '', threadSubType, threadType = ''}: ThreadRecord,
) =>
  loadEntireChatHistory(threadType, threadSubType) ||
  GetUserChatStateCollection({chatType: threadType, communityId: 'any'}) === ''
    ? 0
    : selectThreadJoinedAtTimestamps(state)[threadId]

const getHistoryStart = (state: ThreadsRootState, thread: ThreadRecord) =>
  findHistoryStart(state, thread) ?? 0

export const messagesPath = ({communityId = '', threadId = '', threadType}: ThreadRecord) =>
  ThreadTypeUtils.UsesChatCollections(threadType)
    ? databasePath`/chatMessages/${threadId}`
    : databasePath`/messages/${communityId}/${threadId}`

/**
 * Loads the newest messages since the given time, then listens for new ones. Messages between those
 * and older ones in the store are loaded when the user scrolls there.
 */
export const LoadAndListenForThreadMessages =
  (
    threadId: string,
    path: string,
    since: number,
    shouldIncrementUnreadCount: (message: MessageRecord) => boolean,
  ): AppThunk<Promise<void>, ThreadsRootState> =>
  async (dispatch, getState) => {
    if (ThreadListeners.MESSAGES[threadId]) return
    const endSpan = startPerformanceSpan('loadInitialThreadMessages')
    await loadAndSubscribe<MessageRecord>('MESSAGES', threadId, {
      list: () => FirebaseDatabase().ref(path),
      newest: pageSize,
      onAdded: (messageId, message) =>
        dispatch(
          ACTION_ADD_MESSAGE_UNSORTED({
            incrementUnreadCount: shouldIncrementUnreadCount(message),
            message,
            messageId,
            threadId,
          }),
        ),
      onLoaded: messages => {
        const existing = AllThreadMessagesSelector(getState())[threadId] ?? {}
        const unreadMessageTimestamps = Object.entries(messages).flatMap(([messageId, message]) =>
          message.createdAt && !existing[messageId] && shouldIncrementUnreadCount(message)
            ? message.createdAt
            : [],
        )
        const replacesOlder = Object.keys(messages).length >= pageSize
        dispatch(
          ACTION_BULK_ADD_MESSAGES({messages, replacesOlder, threadId, unreadMessageTimestamps}),
        )
        dispatch(ACTION_COMPACT_THREAD({threadId}))
      },
      orderedBy: 'createdAt',
      start: () => since,
    })
    endSpan()
  }

/** Skips unsent messages, whose time comes from this device's clock. */
const findOldestStoredMessage = (messages: Messages = {}) => {
  let oldest: MessageRecord | undefined
  for (const message of Object.values(messages)) {
    if (message.isLocal) continue
    if (!oldest || (message.createdAt ?? 0) < (oldest.createdAt ?? 0)) oldest = message
  }
  return oldest
}

/**
 * Loads the page before the oldest stored message, and returns whether it contained any. Never
 * rejects: the next scroll retries.
 */
export const getScrollMessages =
  (thread: ThreadRecord): AppThunk<Promise<boolean>, ThreadsRootState> =>
  async (dispatch, getState) => {
    const {threadId = ''} = thread
    const isSameSession = createSessionCheck()
    dispatch(ACTION_START_LOADING_MORE_MESSAGES())
    try {
      const start = getHistoryStart(getState(), thread)
      const oldest = findOldestStoredMessage(AllThreadMessagesSelector(getState())[threadId])
      const history = FirebaseDatabase().ref(messagesPath(thread)).orderByChild('createdAt')
      // Includes the oldest message again, because others may have the same timestamp.
      const page = oldest
        ? history
            .startAt(start)
            .endAt(Math.max(oldest.createdAt ?? 0, start), oldest.key)
            .limitToLast(pageSize + 1)
        : history.startAt(start).limitToLast(pageSize)
      const messages = (await page.once('value')).val<Messages>() ?? {}
      if (!isSameSession()) return false
      if (oldest?.key) delete messages[oldest.key]
      dispatch(ACTION_BULK_ADD_MESSAGES({messages, threadId, unreadMessageTimestamps: []}))
      return Object.keys(messages).length > 0
    } catch {
      if (isSameSession()) dispatch(LoadingMoreMessagesFailed())
      return false
    }
  }

/** The server time of the newest message in the store. */
export const getNewestMessageTime = (state: ThreadsRootState, threadId: string) =>
  selectThreadLoadedMessagesLatestTimestamp(state)[threadId] ?? 0
