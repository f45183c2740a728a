import {CleanUpOneThreadListeners} from '@/model/data/database/Listeners'
import type {AppThunk} from '@/model/store/thunk'
import {RepeatFeatureChats} from './ChatFirebase'
import {threadsOnlyIn} from './store/threadChanges'
import {GroupThreadsRemoved} from './threadsActions'
import {AllCommunityThreadIdsSelector, type ThreadsRootState} from './threadsSelectors'

/** Ends the conversations of a group that the person no longer belongs to. */
export const forgetGroupThreads =
  (communityId: string): AppThunk<void, ThreadsRootState> =>
  (dispatch, getState) => {
    const communityThreadIds = AllCommunityThreadIdsSelector(getState())
    threadsOnlyIn(communityId, communityThreadIds).forEach(CleanUpOneThreadListeners)
    dispatch(GroupThreadsRemoved(communityId))
    // Whoever is registered for an event stays in its chat, and finds it again when they come back.
    dispatch(RepeatFeatureChats())
  }
