import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {subscribeToList} from '@/model/data/database/loadAndSubscribe'
import type {AppThunk} from '@/model/store/thunk'
import type {ThreadUpdate} from '../chatRecords'
import {ACTION_ADD_THREAD_UPDATE, ACTION_BULK_ADD_THREAD_UPDATE} from '../threadsActions'

/**
 * Listens to the newest updates. With `limitToLast`, new updates replace old ones in the query, so
 * updates that happened while offline arrive after reconnecting.
 */
const attachUpdatesListener =
  (path: string, newest: number, threadId: string, since: number): AppThunk =>
  dispatch =>
    subscribeToList<ThreadUpdate>(
      'UPDATES',
      threadId,
      () =>
        FirebaseDatabase()
          .ref(path)
          .orderByChild('updateTimestamp')
          .startAt(since)
          .limitToLast(newest),
      {
        onChanged: (updateId, update) =>
          dispatch(ACTION_ADD_THREAD_UPDATE({threadId, update, updateId})),
        onLoaded: found => {
          const updates = Object.entries(found)
          if (updates.length > 0) dispatch(ACTION_BULK_ADD_THREAD_UPDATE({threadId, updates}))
        },
      },
    )

export const attachChatUpdatesListener = (threadId: string, since: number) =>
  attachUpdatesListener(databasePath`/chatUpdates/${threadId}`, 20, threadId, since)

export const attachThreadUpdatesListener = (communityId: string, threadId: string, since: number) =>
  attachUpdatesListener(
    databasePath`/threadUpdates/${communityId}/${threadId}`,
    50,
    threadId,
    since,
  )
