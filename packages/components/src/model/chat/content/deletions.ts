import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {loadAndSubscribe} from '@/model/data/database/loadAndSubscribe'
import type {AppThunk} from '@/model/store/thunk'
import type {ChatDeletion} from '../chatRecords'
import {isDeletionOfThisDevice} from '../removeMessage'
import {ACTION_THREAD_DELETIONS_LOADED} from '../threadsActions'
import {
  MostRecentPrivateChatScopedDeletionTimestamp,
  type ThreadsRootState,
} from '../threadsSelectors'

/**
 * Listens for deleted messages in a private, event, benefit or group chat. Deletions in topics are
 * loaded with the group.
 */
export const AttachDeletionsListener =
  (threadId: string): AppThunk<Promise<void>, ThreadsRootState> =>
  (dispatch, getState) => {
    const apply = (deletions: Record<string, ChatDeletion>) =>
      dispatch(ACTION_THREAD_DELETIONS_LOADED({deletions, threadId}))
    return loadAndSubscribe<ChatDeletion>('DELETIONS', threadId, {
      list: () => FirebaseDatabase().ref(databasePath`/deletions/privateChatScoped/${threadId}`),
      onAdded: (key, deletion) => {
        if (!isDeletionOfThisDevice(key)) apply({[key]: deletion})
      },
      onLoaded: deletions => {
        if (Object.keys(deletions).length > 0) apply(deletions)
      },
      orderedBy: 'timestamp',
      start: () => MostRecentPrivateChatScopedDeletionTimestamp(getState(), threadId),
    })
  }
