import {CleanUpOneThreadListeners} from '@/model/data/database/Listeners'
import type {AppThunk} from '@/model/store/thunk'
import {RestartFeatureChatListeners} from './ChatFirebase'
import {getThreadsOnlyIn} from './store/threadChanges'
import {GroupThreadsRemoved} from './threadsActions'
import {AllCommunityThreadIdsSelector, type ThreadsRootState} from './threadsSelectors'

/** Removes the chats of a group that the user no longer belongs to, and their listeners. */
export const removeChatsOfGroup =
  (communityId: string): AppThunk<void, ThreadsRootState> =>
  (dispatch, getState) => {
    const communityThreadIds = AllCommunityThreadIdsSelector(getState())
    getThreadsOnlyIn(communityId, communityThreadIds).forEach(CleanUpOneThreadListeners)
    dispatch(GroupThreadsRemoved(communityId))
    // Registered users stay in the chats of events, so these are loaded again.
    dispatch(RestartFeatureChatListeners())
  }
