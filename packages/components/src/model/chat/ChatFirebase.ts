import {type AuthRootState, selectActiveUserId} from '@/model/auth/authSelectors'
import {attachListener} from '@/model/data/database/attachListener'
import {databasePath} from '@/model/data/database/databasePath'
import {type DatabaseSnapshot, FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {
  CleanUpOneThreadListeners,
  Listeners,
  rememberSession,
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

/** The person's states of all chats of a type; nothing where the type has none. */
const chatStates = (chatType: string, userId: string, communityId?: string) => {
  const collection = GetUserChatStateCollection({chatType, communityId})
  return collection ? `/${collection}${databasePath`/${userId}`}` : ''
}

const oneChatState = (path: string, threadId: string) =>
  FirebaseDatabase().ref(path + databasePath`/${threadId}`)

const storeUserChatState =
  (dispatch: AppDispatch, userId: string) =>
  ({key: threadId}: {key: string | null}, chatState: UserChatState | null) => {
    if (threadId && chatState) dispatch(ThreadStateLoaded({chatState, threadId, userId}))
  }

const followChatStates = (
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
      const started = since === undefined ? ordered : ordered.startAt(since)
      return newest ? started.limitToLast(newest) : started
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

const forgetChat = (dispatch: AppDispatch, threadId: string, communityId = '') => {
  dispatch(ACTION_REMOVE_THREAD({communityId, threadId}))
  CleanUpOneThreadListeners(threadId)
}

/** Whoever loads a page tells where it ends, so that the next one begins there. */
export type ChatCursor = {
  /** The last activity, null where none is known. */
  lastActivityTimestamp: number | null
  threadId: string
}

/**
 * The newest chats of a type, or those before the cursor, by thread id. Fewer than asked for: there
 * are no more.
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
    .ref(chatStates(threadType, userId))
    .orderByChild('lastActivityTimestamp')
  // The cursor's own chat comes once more.
  const page = cursor
    ? chats.endAt(cursor.lastActivityTimestamp, cursor.threadId).limitToLast(batchSize + 1)
    : chats.limitToLast(batchSize)
  const found = (await page.once('value')).val<Record<string, UserChatState>>() ?? {}
  if (cursor) delete found[cursor.threadId]
  return found
}

/** Reads one chat's state, so that its screen has a name and a type. A failure changes nothing. */
export const LoadOneUserChatState =
  (chatType: string, threadId: string, userId: string): AppThunk<Promise<void>> =>
  async dispatch => {
    const isSameSession = rememberSession()
    try {
      const path = chatStates(chatType, userId)
      if (!path) return
      const snapshot = await oneChatState(path, threadId).once('value')
      if (isSameSession()) {
        storeUserChatState(dispatch, userId)({key: threadId}, snapshot.val())
      }
    } catch {
      // The chat's own listener brings it later.
    }
  }

/** A chat that stands in no list any more may only be less active than others: its record tells. */
export const ForgetChatIfGone =
  (threadType: string, threadId: string, userId: string): AppThunk<Promise<void>> =>
  async dispatch => {
    const isSameSession = rememberSession()
    const snapshot = await oneChatState(chatStates(threadType, userId), threadId).once('value')
    if (snapshot.val() === null && isSameSession()) forgetChat(dispatch, threadId)
  }

const liveChats = 10

/** The chats that were active last, as they change. */
export const AttachPrivateChatListeners =
  (): AppThunk<void, AuthRootState> => (dispatch, getState) => {
    const userId = selectActiveUserId(getState())
    if (!userId) return
    const lists = [
      ['USER_CHAT_STATE_DIRECT', THREAD_TYPE_DIRECT],
      ['USER_CHAT_STATE_GROUP', THREAD_TYPE_GROUP],
    ] as const
    for (const [kind, threadType] of lists) {
      const path = chatStates(threadType, userId)
      followChatStates(dispatch, {
        key: userId,
        kind,
        newest: liveChats,
        onRemoved: threadId =>
          void dispatch(ForgetChatIfGone(threadType, threadId, userId)).catch(() => {}),
        path,
        userId,
      })
    }
  }

export const AttachSupportChatListeners =
  (): AppThunk<void, AuthRootState> => (dispatch, getState) => {
    const userId = selectActiveUserId(getState())
    if (!userId) return
    followChatStates(dispatch, {
      key: userId,
      kind: 'USER_CHAT_STATE_SUPPORT',
      newest: 200,
      orderedBy: 'lastUserMessageTimestamp',
      path: chatStates(THREAD_TYPE_SUPPORT, userId),
      userId,
    })
  }

/** The chats that the person has left, or was taken out of, while this device was away. */
const findFormerChats =
  (
    path: string,
    isThere: (thread: ThreadRecord) => boolean,
  ): AppThunk<Promise<string[]>, ThreadsRootState> =>
  async (_, getState) => {
    const isSameSession = rememberSession()
    const states = (await FirebaseDatabase().ref(path).once('value')).val<object>() ?? {}
    if (!isSameSession()) return []
    const joined = AllThreadJoinStatesSelector(getState())
    return Object.entries(AllThreadsSelector(getState()))
      .filter(([threadId, thread]) => joined[threadId] && isThere(thread) && !(threadId in states))
      .map(([threadId]) => threadId)
  }

/** The same of those that were active since then; their own records have the last word. */
const findFormerChatsSince =
  (
    path: string,
    since: number,
    threadType: string,
  ): AppThunk<Promise<string[]>, ThreadsRootState> =>
  async (_, getState) => {
    const isSameSession = rememberSession()
    // What the live list asks for, too: it is sent once.
    const recent = FirebaseDatabase().ref(path).orderByChild('lastActivityTimestamp').startAt(since)
    const states = (await recent.once('value')).val<object>() ?? {}
    if (!isSameSession()) return []
    const activeAt = AllThreadLastActivityTimestampsSelector(getState())
    const joined = AllThreadJoinStatesSelector(getState())
    const missing = Object.entries(AllThreadsSelector(getState()))
      .filter(([threadId, thread]) => joined[threadId] && thread.threadType === threadType)
      .map(([threadId]) => threadId)
      .filter(threadId => (activeAt[threadId] ?? 0) >= since && !(threadId in states))
    const isThere = await Promise.all(
      missing.map(async threadId => (await oneChatState(path, threadId).once('value')).val()),
    )
    return isSameSession() ? missing.filter((_id, index) => isThere[index] === null) : []
  }

/** Chats of the last three months; whoever leaves one may still see it. */
const followFeatureChats =
  (kind: SharedListenerKind, chatType: string) =>
  (userId: string): AppThunk<void, ThreadsRootState> =>
  dispatch => {
    if (!userId || Listeners[kind][userId]) return
    const path = chatStates(chatType, userId)
    const since = addMonths(Date.now(), -3)
    followChatStates(dispatch, {
      key: userId,
      kind,
      onRemoved: threadId => dispatch(UserLeftChat(threadId)),
      path,
      since,
      userId,
    })
    dispatch(findFormerChatsSince(path, since, chatType)).then(
      threadIds => threadIds.forEach(threadId => dispatch(UserLeftChat(threadId))),
      () => {},
    )
  }
export const AttachBenefitChatListeners = followFeatureChats(
  'USER_CHAT_STATE_BENEFIT',
  THREAD_TYPE_BENEFIT,
)
export const AttachEventChatListeners = followFeatureChats(
  'USER_CHAT_STATE_EVENT',
  THREAD_TYPE_EVENT_V2,
)

/** These lists hold the chats of all groups: what was forgotten with one of them is told once more. */
export const RepeatFeatureChats = (): AppThunk<void, ThreadsRootState> => dispatch => {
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
    const path = chatStates(THREAD_TYPE_COMMUNITY_V2, userId, communityId)
    followChatStates(dispatch, {
      key: communityId,
      kind: 'USER_CHAT_STATE_COMMUNITY',
      onRemoved: (threadId, chatState) => forgetChat(dispatch, threadId, chatState.communityId),
      path,
      userId,
    })
    const isOfGroup = (thread: ThreadRecord) =>
      thread.threadType === THREAD_TYPE_COMMUNITY_V2 && thread.communityId === communityId
    dispatch(findFormerChats(path, isOfGroup)).then(
      threadIds => threadIds.forEach(threadId => forgetChat(dispatch, threadId, communityId)),
      () => {},
    )
  }

/** With whom the person has a direct chat. */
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

/** What everybody shares of a group's topics. */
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
 * What the person has joined and read of a group's topics. Joining shows before the back end has agreed:
 * a topic that its record doesn't call joined any more was refused, or the app was closed too early.
 */
export const AttachCommunityPerUserThreadStateListener =
  (userId: string, communityId: string): AppThunk<void, ThreadsRootState> =>
  (dispatch, getState) => {
    if (!userId || !communityId) return
    const isJoined = (threadId: string) => AllThreadJoinStatesSelector(getState())[threadId]
    const tell = (threadId: string, threadState: PerUserThreadState) =>
      dispatch(ACTION_THREAD_STATE_PER_USER_UPDATED({threadId, threadState}))
    const notJoined = (state?: PerUserThreadState) => ({...state, currentState: 'archived'})
    // A new topic counts as joined before its record has come.
    const told = new Set<string>()
    subscribeToList<PerUserThreadState>(
      'COMMUNITY_PER_USER_THREAD_STATE',
      communityId,
      () => FirebaseDatabase().ref(databasePath`/threadState/${userId}/${communityId}`),
      {
        onChanged: (threadId, state) => {
          if (state.currentState) told.add(threadId)
          tell(threadId, state.currentState || !told.has(threadId) ? state : notJoined(state))
        },
        onLoaded: states => {
          const topics = Object.entries(states)
          for (const [threadId, thread] of Object.entries(AllThreadsSelector(getState()))) {
            const isTopic =
              thread.communityId === communityId && thread.threadType === THREAD_TYPE_COMMUNITY
            if (isTopic && isJoined(threadId) && !states[threadId]?.currentState) {
              topics.push([threadId, notJoined(states[threadId])])
            }
          }
          if (topics.length > 0) dispatch(ACTION_BULK_THREAD_STATE_PER_USER_UPDATED(topics))
        },
        onRemoved: threadId => {
          if (isJoined(threadId)) tell(threadId, notJoined())
        },
      },
    )
  }

const followUnreadChats = (dispatch: AppDispatch, threadType: string, userId: string) => {
  const unread: Record<string, UserChatState> = {}
  const tell = () => dispatch(UnreadChatsLoaded({chats: {...unread}, threadType, userId}))
  subscribeToList<UserChatState>(
    'UNREAD_CHATS',
    threadType,
    () =>
      FirebaseDatabase().ref(chatStates(threadType, userId)).orderByChild('unreadCount').startAt(1),
    {
      onChanged: (threadId, chatState) => {
        unread[threadId] = chatState
        tell()
      },
      onLoaded: chats => {
        Object.assign(unread, chats)
        tell()
      },
      onRemoved: threadId => {
        delete unread[threadId]
        tell()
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
      const path = userId && threadId && chatStates(threadType, userId, communityId)
      if (!path) return
      const store = storeUserChatState(dispatch, userId)
      attachListener(
        Listeners,
        'ONE_USER_CHAT_STATE',
        threadId,
        () => oneChatState(path, threadId),
        {
          value: snapshot => {
            const chatState = snapshot.val<UserChatState>()
            store(snapshot, chatState)
            if (chatState || !AllThreadJoinStatesSelector(getState())[threadId]) return
            // They have left or were taken out, maybe while this device was away.
            if (ThreadTypeUtils.IsFeatureBased(threadType)) dispatch(UserLeftChat(threadId))
            else forgetChat(dispatch, threadId, communityId)
          },
        },
      )
    },

  /** Support's own people hold a support chat with everybody, which their badge leaves out. */
  AttachUnreadChatListeners:
    (withSupportChats: boolean): AppThunk<void, AuthRootState> =>
    (dispatch, getState) => {
      const userId = selectActiveUserId(getState())
      if (!userId) return
      const types = [THREAD_TYPE_DIRECT, THREAD_TYPE_GROUP]
      if (withSupportChats) types.push(THREAD_TYPE_SUPPORT)
      for (const threadType of types) followUnreadChats(dispatch, threadType, userId)
    },
}
