import {type AuthRootState, selectActiveUserId} from '@/model/auth/authSelectors'
import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {getServerTimestamp} from '@/model/data/database/getServerTimestamp'
import {FirebaseServerTimestamp} from '@/model/data/database/serverValues'
import {writeWhileConnected} from '@/model/data/database/writeWhileConnected'
import type {AppThunk} from '@/model/store/thunk'
import {ACTION_UPDATE_THREAD_LAST_READ_TIMESTAMP} from './threadsActions'
import {ActiveThreadSelector, type ThreadsRootState} from './threadsSelectors'
import {GetUserChatStateCollection, ThreadTypeUtils} from './threadTypes'

type ReadThread = {communityId: string; threadId: string; threadType: string; userId: string}

const writeLastReadTimestamp = ({communityId, threadId, threadType, userId}: ReadThread) => {
  const lastReadTimestamp = FirebaseServerTimestamp()
  if (!ThreadTypeUtils.UsesChatCollections(threadType)) {
    return FirebaseDatabase()
      .ref(databasePath`/threadState/${userId}/${communityId}/${threadId}`)
      .update({lastReadTimestamp})
  }
  const collection = GetUserChatStateCollection({chatType: threadType, communityId})
  return FirebaseDatabase()
    .ref(`/${collection}${databasePath`/${userId}/${threadId}`}`)
    .update({lastReadTimestamp, unreadCount: 0})
}

/** In milliseconds; enough to find out whether the database is connected. */
const connectionTimeout = 1000

/**
 * Marks a conversation as read up to now. Rejects without a connection: if the write waited for one, messages
 * that arrive in between would count as read too.
 */
export const FirebaseUpdateThreadLastReadTimestamp =
  (thread: ReadThread): AppThunk<Promise<void>> =>
  async dispatch => {
    const {communityId, threadId, threadType, userId} = thread
    if (!threadId || !threadType || !userId) return
    const hasState =
      !ThreadTypeUtils.UsesChatCollections(threadType) ||
      GetUserChatStateCollection({chatType: threadType, communityId}) !== ''
    if (!hasState) return
    await writeWhileConnected(() => writeLastReadTimestamp(thread), connectionTimeout)
    const timestamp = await getServerTimestamp()
    dispatch(ACTION_UPDATE_THREAD_LAST_READ_TIMESTAMP({threadId, timestamp}))
  }

/**
 * Marks a conversation as read on this device only, for conversations that the user hasn't joined.
 */
export const markReadOnThisDevice =
  (threadId: string): AppThunk<Promise<void>> =>
  async dispatch => {
    const timestamp = await getServerTimestamp()
    dispatch(ACTION_UPDATE_THREAD_LAST_READ_TIMESTAMP({threadId, timestamp}))
  }

/** Marks the open conversation as read. Called when the app goes to the background. */
export const FirebaseMaybeUpdateThreadLastReadTimestamp =
  (): AppThunk<Promise<void>, AuthRootState & ThreadsRootState> => async (dispatch, getState) => {
    const {
      communityId = '',
      threadId = '',
      threadType = '',
    } = ActiveThreadSelector(getState()) ?? {}
    const userId = selectActiveUserId(getState())
    await dispatch(
      FirebaseUpdateThreadLastReadTimestamp({communityId, threadId, threadType, userId}),
    )
  }
