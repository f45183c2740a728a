import {type CommunitiesRootState, selectActiveCommunityId} from './communitiesSelectors'
import {ActiveCommunityChanged} from './groupsActions'
import {useInitialGroupId} from './useInitialGroupId'
import type {AppThunk} from '@/model/store/thunk'
import {useAppDispatch} from '@/model/store/useAppDispatch'

/** Answers which group was open before. */
const openGroup =
  (communityId: string): AppThunk<string, CommunitiesRootState> =>
  (dispatch, getState) => {
    const lastId = selectActiveCommunityId(getState())
    if (communityId && communityId !== lastId) dispatch(ActiveCommunityChanged(communityId))
    return lastId
  }

/**
 * For a form whose person is held back from leaving: a link has opened its own group by then, and until
 * they do leave they go on in this one. Answers what opens the other group again.
 */
export const useReopenFormGroup = () => {
  const dispatch = useAppDispatch()
  const communityId = useInitialGroupId()
  return () => {
    const nextId = dispatch(openGroup(communityId))
    return () => void dispatch(openGroup(nextId))
  }
}
