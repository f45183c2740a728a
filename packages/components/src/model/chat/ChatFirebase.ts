import {type AuthRootState, selectActiveUserId} from '@/model/auth/authSelectors'
import {attachListener} from '@/model/data/database/attachListener'
import {databasePath} from '@/model/data/database/databasePath'
import {type DatabaseSnapshot, FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {
  CleanUpOneThreadListeners,
  Listeners,
  createSessionCheck,
  type SharedListenerKind,
} from '@/model/data/database/Listeners'
import {subscribeToList} from '@/model/data/database/loadAndSubscribe'
import type {AppDispatch, AppThunk} from '@/model/store/thunk'
import {addMonths} from '@/model/time/dates'
import type {
  PerUserThreadState,
  SharedThreadState,
  ThreadRecord,
  UserChatState,
} from './chatRecords'
import {
  ACTION_BULK_THREAD_STATE_PER_USER_UPDATED,
  ACTION_BULK_THREAD_STATE_SHARED_UPDATED,
  ACTION_REMOVE_THREAD,
  ACTION_STORE_PRIVATE_CHAT_LOOKUPS,
  ACTION_THREAD_STATE_PER_USER_UPDATED,
  ACTION_THREAD_STATE_SHARED_UPDATED,
  ThreadStateLoaded,
  UnreadChatsLoaded,
  UserLeftChat,
} from './threadsActions'
import {
  AllThreadJoinStatesSelector,
  AllThreadLastActivityTimestampsSelector,
  AllThreadsSelector,
  type ThreadsRootState,
} from './threadsSelectors'
import {
  GetUserChatStateCollection,
  THREAD_TYPE_BENEFIT,
  THREAD_TYPE_COMMUNITY,
  THREAD_TYPE_COMMUNITY_V2,
  THREAD_TYPE_DIRECT,
  THREAD_TYPE_EVENT_V2,
  THREAD_TYPE_GROUP,
  THREAD_TYPE_SUPPORT,
  ThreadTypeUtils,
} from './threadTypes'

/** The database path of the user's chat states for a chat type; '' if the type has none. */
const getChatStatesPath = (chatType: string, userId: string, communityId?: string) => {
  const collection = GetUserChatStateCollection({chatType, communityId})
  return collection ? `/${collection}${databasePath`/${userId}`}` : ''
}

const getChatStateRef = (path: string, threadId: string) =>
  FirebaseDatabase().ref(path + databasePath`/${threadId}`)

const storeUserChatState =
  (dispatch: AppDispatch, userId: string) =>
  ({key: threadId}: {key: string | null}, chatState: UserChatState | null) => {
    if (threadId && chatState) dispatch(ThreadStateLoaded({chatState, threadId, userId}))
  }

const attachChatStatesListener = (
  dispatch: AppDispatch,
  {
    key,
    kind,
    onRemoved,
    orderedBy = 'lastActivityTimestamp',
    newest,
    path,
    since,
    userId,
  }: {
    key: string
    kind: SharedListenerKind
    newest?: number
    onRemoved?: (threadId: string, chatState: UserChatState) => void
    orderedBy?: keyof UserChatState
    path: string
    since?: number
    userId: string
  },
) => {
  const store = storeUserChatState(dispatch, userId)
  const storeSnapshot = (snapshot: DatabaseSnapshot) => store(snapshot, snapshot.val())
  attachListener(
    Listeners,
    kind,
    key,
    () => {
      const ordered = FirebaseDatabase().ref(path).orderByChild(orderedBy)
      const filtered = since === undefined ? ordered : ordered.startAt(since)
      return newest ? filtered.limitToLast(newest) : filtered
    },
    {
      child_added: storeSnapshot,
      child_changed: storeSnapshot,
      ...(onRemoved && {
        child_removed: snapshot => {
          if (snapshot.key) onRemoved(snapshot.key, snapshot.val() ?? {})
        },
      }),
    },
  )
}

const removeChat = (dispatch: AppDispatch, threadId: string, communityId = '') => {
  dispatch(ACTION_REMOVE_THREAD({communityId, threadId}))
  CleanUpOneThreadListeners(threadId)
}

/** The last chat of a page, where the next page starts. */
export type ChatCursor = {
  /** Null if unknown. */
  lastActivityTimestamp: number | null
  threadId: string
}

/**
 * Loads the most recently active chats of a type, or those before the cursor, by thread id. Fewer
 * than `batchSize` means that there are no more.
 */
export const LoadPrivateChats = async ({
  batchSize,
  cursor,
  threadType,
  userId,
}: {
  batchSize: number
  cursor?: ChatCursor
  threadType: string
  userId: string
}): Promise<Record<string, UserChatState>> => {
  if (!userId) throw new Error('userId is required')
  const chats = FirebaseDatabase()
    .ref(getChatStatesPath(threadType, userId))
    .orderByChild('lastActivityTimestamp')
  // The page includes the chat at the cursor, which is removed below.
  const page = cursor
    ? chats.endAt(cursor.lastActivityTimestamp, cursor.threadId).limitToLast(batchSize + 1)
    : chats.limitToLast(batchSize)
  const found = (await page.once('value')).val<Record<string, UserChatState>>() ?? {}
  if (cursor) delete found[cursor.threadId]
  return found
}

/**
 * Loads one chat's state, which contains the name and type that its screen shows. Ignores errors.
 */
export const LoadOneUserChatState =
  (chatType: string, threadId: string, userId: string): AppThunk<Promise<void>> =>
  async dispatch => {
    const isSameSession = createSessionCheck()
    try {
      const path = getChatStatesPath(chatType, userId)
      if (!path) return
      const snapshot = await getChatStateRef(path, threadId).once('value')
      if (isSameSession()) {
        storeUserChatState(dispatch, userId)({key: threadId}, snapshot.val())
      }
    } catch {
      // The chat's listener loads it later.
    }
  }

/**
 * Removes a chat from the store if its state was deleted. A chat may also disappear from the list
 * only because others were active more recently.
 */
export const RemoveChatIfDeleted =
  (threadType: string, threadId: string, userId: string): AppThunk<Promise<void>> =>
  async dispatch => {
    const isSameSession = createSessionCheck()
    const snapshot = await getChatStateRef(getChatStatesPath(threadType, userId), threadId).once(
      'value',
    )
    if (snapshot.val() === null && isSameSession()) removeChat(dispatch, threadId)
  }

const recentChatsLimit = 10

/** Listens to the most recently active direct and group chats. */
export const AttachPrivateChatListeners =
  (): AppThunk<void, AuthRootState> => (dispatch, getState) => {
    const userId = selectActiveUserId(getState())
    if (!userId) return
    const lists = [
      ['USER_CHAT_STATE_DIRECT', THREAD_TYPE_DIRECT],
      ['USER_CHAT_STATE_GROUP', THREAD_TYPE_GROUP],
    ] as const
    for (const [kind, threadType] of lists) {
      const path = getChatStatesPath(threadType, userId)
      attachChatStatesListener(dispatch, {
        key: userId,
        kind,
        newest: recentChatsLimit,
        onRemoved: threadId =>
          void dispatch(RemoveChatIfDeleted(threadType, threadId, userId)).catch(() => {}),
        path,
        userId,
      })
    }
  }

export const AttachSupportChatListeners =
  (): AppThunk<void, AuthRootState> => (dispatch, getState) => {
    const userId = selectActiveUserId(getState())
    if (!userId) return
    attachChatStatesListener(dispatch, {
      key: userId,
      kind: 'USER_CHAT_STATE_SUPPORT',
      newest: 200,
      orderedBy: 'lastUserMessageTimestamp',
      path: getChatStatesPath(THREAD_TYPE_SUPPORT, userId),
      userId,
    })
  }

/**
 * Finds chats in the store whose state was deleted while this device was offline, because the user
 * has left or was removed.
 */
const findLeftChats =
  (
    path: string,
    isRelevant: (thread: ThreadRecord) => boolean,
  ): AppThunk<Promise<string[]>, ThreadsRootState> =>
  async (_, getState) => {
    const isSameSession = createSessionCheck()
    const states = (await FirebaseDatabase().ref(path).once('value')).val<object>() ?? {}
    if (!isSameSession()) return []
    const joined = AllThreadJoinStatesSelector(getState())
    return Object.entries(AllThreadsSelector(getState()))
      .filter(
        ([threadId, thread]) => joined[threadId] && isRelevant(thread) && !(threadId in states),
      )
      .map(([threadId]) => threadId)
  }

/**
 * Like `findLeftChats`, but only for chats that were active since the given time. Checks each
 * missing chat's own state before reporting it.
 */
const findLeftChatsSince =
  (
    path: string,
    since: number,
    threadType: string,
  ): AppThunk<Promise<string[]>, ThreadsRootState> =>
  async (_, getState) => {
    const isSameSession = createSessionCheck()
    // The same query as the listener's, so the Firebase client loads it only once.
    const recent = FirebaseDatabase().ref(path).orderByChild('lastActivityTimestamp').startAt(since)
    const states = (await recent.once('value')).val<object>() ?? {}
    if (!isSameSession()) return []
    const activeAt = AllThreadLastActivityTimestampsSelector(getState())
    const joined = AllThreadJoinStatesSelector(getState())
    const missing = Object.entries(AllThreadsSelector(getState()))
      .filter(([threadId, thread]) => joined[threadId] && thread.threadType === threadType)
      .map(([threadId]) => threadId)
      .filter(threadId => (activeAt[threadId] ?? 0) >= since && !(threadId in states))
    const chatStates = await Promise.all(
      missing.map(async threadId => (await getChatStateRef(path, threadId).once('value')).val()),
    )
    return isSameSession() ? missing.filter((_id, index) => chatStates[index] === null) : []
  }

/**
 * Listens to chats of events or benefits that were active in the last three months. After leaving
 * such a chat, the user may still read it, so it stays in the store.
 */
const createFeatureChatsListener =
  (kind: SharedListenerKind, chatType: string) =>
  (userId: string): AppThunk<void, ThreadsRootState> =>
  dispatch => {
    if (!userId || Listeners[kind][userId]) return
    const path = getChatStatesPath(chatType, userId)
    const since = addMonths(Date.now(), -3)
    attachChatStatesListener(dispatch, {
      key: userId,
      kind,
      onRemoved: threadId => dispatch(UserLeftChat(threadId)),
      path,
      since,
      userId,
    })
    dispatch(findLeftChatsSince(path, since, chatType)).then(
      threadIds => threadIds.forEach(threadId => dispatch(UserLeftChat(threadId))),
      () => {},
    )
  }
export const AttachBenefitChatListeners = createFeatureChatsListener(
  'USER_CHAT_STATE_BENEFIT',
  THREAD_TYPE_BENEFIT,
)
export const AttachEventChatListeners = createFeatureChatsListener(
  'USER_CHAT_STATE_EVENT',
  THREAD_TYPE_EVENT_V2,
)

/**
 * Restarts the listeners for event and benefit chats. They cover all groups, so they load chats
 * again that were removed from the store together with one group.
 */
export const RestartFeatureChatListeners = (): AppThunk<void, ThreadsRootState> => dispatch => {
  const lists = [
    ['USER_CHAT_STATE_BENEFIT', AttachBenefitChatListeners],
    ['USER_CHAT_STATE_EVENT', AttachEventChatListeners],
  ] as const
  for (const [kind, attach] of lists) {
    for (const [userId, list] of Object.entries(Listeners[kind])) {
      list?.off?.()
      delete Listeners[kind][userId]
      dispatch(attach(userId))
    }
  }
}

export const AttachCommunityChatListeners =
  (communityId: string, userId: string): AppThunk<void, ThreadsRootState> =>
  dispatch => {
    if (!communityId || !userId || Listeners.USER_CHAT_STATE_COMMUNITY[communityId]) return
    const path = getChatStatesPath(THREAD_TYPE_COMMUNITY_V2, userId, communityId)
    attachChatStatesListener(dispatch, {
      key: communityId,
      kind: 'USER_CHAT_STATE_COMMUNITY',
      onRemoved: (threadId, chatState) => removeChat(dispatch, threadId, chatState.communityId),
      path,
      userId,
    })
    const isOfGroup = (thread: ThreadRecord) =>
      thread.threadType === THREAD_TYPE_COMMUNITY_V2 && thread.communityId === communityId
    dispatch(findLeftChats(path, isOfGroup)).then(
      threadIds => threadIds.forEach(threadId => removeChat(dispatch, threadId, communityId)),
      () => {},
    )
  }

/** Loads the ids of the user's direct chats, by the other user's id. */
export const AttachPrivateChatLookupListener =
  (userId: string): AppThunk =>
  dispatch =>
    attachListener(
      Listeners,
      'DIRECT_CHAT_LOOKUP',
      userId,
      () => FirebaseDatabase().ref(databasePath`/chatLookup/${userId}`),
      {
        value: snapshot => {
          const chatLookups = snapshot.val<Record<string, string>>() ?? {}
          dispatch(ACTION_STORE_PRIVATE_CHAT_LOOKUPS({chatLookups}))
        },
      },
    )

/** Listens to the shared state of a group's topics, such as the last activity. */
export const AttachCommunityThreadStateListener =
  (communityId: string): AppThunk =>
  dispatch => {
    if (!communityId) return
    subscribeToList<SharedThreadState>(
      'COMMUNITY_SHARED_THREAD_STATE',
      communityId,
      () => FirebaseDatabase().ref(databasePath`/threadStateShared/${communityId}`),
      {
        onChanged: (threadId, threadState) =>
          dispatch(ACTION_THREAD_STATE_SHARED_UPDATED({threadId, threadState})),
        onLoaded: states => {
          const topics = Object.entries(states)
          if (topics.length > 0) dispatch(ACTION_BULK_THREAD_STATE_SHARED_UPDATED(topics))
        },
      },
    )
  }

/**
 * Listens to the user's own state of a group's topics: joined, and last read. The store shows a
 * topic as joined before the back end has accepted it. If the database doesn't list the topic as
 * joined, the request was refused or the app was closed before sending it, and the topic is reset
 * to not joined.
 */
export const AttachCommunityPerUserThreadStateListener =
  (userId: string, communityId: string): AppThunk<void, ThreadsRootState> =>
  (dispatch, getState) => {
    if (!userId || !communityId) return
    const isJoined = (threadId: string) => AllThreadJoinStatesSelector(getState())[threadId]
    const updateThreadState = (threadId: string, threadState: PerUserThreadState) =>
      dispatch(ACTION_THREAD_STATE_PER_USER_UPDATED({threadId, threadState}))
    const toNotJoined = (state?: PerUserThreadState) => ({...state, currentState: 'archived'})
    // A newly created topic is joined in the store before its state has been written.
    const idsWithState = new Set<string>()
    subscribeToList<PerUserThreadState>(
      'COMMUNITY_PER_USER_THREAD_STATE',
      communityId,
      () => FirebaseDatabase().ref(databasePath`/threadState/${userId}/${communityId}`),
      {
        onChanged: (threadId, state) => {
          if (state.currentState) idsWithState.add(threadId)
          updateThreadState(
            threadId,
            state.currentState || !idsWithState.has(threadId) ? state : toNotJoined(state),
          )
        },
        onLoaded: states => {
          const topics = Object.entries(states)
          for (const [threadId, thread] of Object.entries(AllThreadsSelector(getState()))) {
            const isTopic =
              thread.communityId === communityId && thread.threadType === THREAD_TYPE_COMMUNITY
            if (isTopic && isJoined(threadId) && !states[threadId]?.currentState) {
              topics.push([threadId, toNotJoined(states[threadId])])
            }
          }
          if (topics.length > 0) dispatch(ACTION_BULK_THREAD_STATE_PER_USER_UPDATED(topics))
        },
        onRemoved: threadId => {
          if (isJoined(threadId)) updateThreadState(threadId, toNotJoined())
        },
      },
    )
  }

const attachUnreadChatsListener = (dispatch: AppDispatch, threadType: string, userId: string) => {
  const unread: Record<string, UserChatState> = {}
  const storeUnreadChats = () =>
    dispatch(UnreadChatsLoaded({chats: {...unread}, threadType, userId}))
  subscribeToList<UserChatState>(
    'UNREAD_CHATS',
    threadType,
    () =>
      FirebaseDatabase()
        .ref(getChatStatesPath(threadType, userId))
        .orderByChild('unreadCount')
        .startAt(1),
    {
      onChanged: (threadId, chatState) => {
        unread[threadId] = chatState
        storeUnreadChats()
      },
      onLoaded: chats => {
        Object.assign(unread, chats)
        storeUnreadChats()
      },
      onRemoved: threadId => {
        delete unread[threadId]
        storeUnreadChats()
      },
    },
  )
}

export const ChatFirebase = {
  AttachOneUserChatStateListener:
    ({
      communityId,
      threadId,
      threadType,
      userId,
    }: {
      communityId: string
      threadId: string
      threadType: string
      userId: string
    }): AppThunk<void, ThreadsRootState> =>
    (dispatch, getState) => {
      const path = userId && threadId && getChatStatesPath(threadType, userId, communityId)
      if (!path) return
      const store = storeUserChatState(dispatch, userId)
      attachListener(
        Listeners,
        'ONE_USER_CHAT_STATE',
        threadId,
        () => getChatStateRef(path, threadId),
        {
          value: snapshot => {
            const chatState = snapshot.val<UserChatState>()
            store(snapshot, chatState)
            if (chatState || !AllThreadJoinStatesSelector(getState())[threadId]) return
            // The user has left or was removed, possibly while this device was offline.
            if (ThreadTypeUtils.IsFeatureBased(threadType)) dispatch(UserLeftChat(threadId))
            else removeChat(dispatch, threadId, communityId)
          },
        },
      )
    },

  /**
   * Listens to unread chats for the badge. Members of the support team have a support chat with
   * every user, so their badge leaves those out.
   */
  AttachUnreadChatListeners:
    (withSupportChats: boolean): AppThunk<void, AuthRootState> =>
    (dispatch, getState) => {
      const userId = selectActiveUserId(getState())
      if (!userId) return
      const types = [THREAD_TYPE_DIRECT, THREAD_TYPE_GROUP]
      if (withSupportChats) types.push(THREAD_TYPE_SUPPORT)
      for (const threadType of types) attachUnreadChatsListener(dispatch, threadType, userId)
    },
}
