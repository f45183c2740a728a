import {type CommunitiesRootState, selectActiveCommunityId} from './communitiesSelectors'
import {ActiveCommunityChanged} from './groupsActions'
import {useInitialGroupId} from './useInitialGroupId'
import type {AppThunk} from '@/model/store/thunk'
import {useAppDispatch} from '@/model/store/useAppDispatch'

/** Returns the id of the group that was open before. */
const openGroup =
  (communityId: string): AppThunk<string, CommunitiesRootState> =>
  (dispatch, getState) => {
    const previousId = selectActiveCommunityId(getState())
    if (communityId && communityId !== previousId) dispatch(ActiveCommunityChanged(communityId))
    return previousId
  }

/**
 * For forms that ask before discarding changes. When the user opens a link to another group, that group is
 * already active while the question is shown. The returned function reopens the form's group, and returns a
 * function that opens the link's group again.
 */
export const useReopenFormGroup = () => {
  const dispatch = useAppDispatch()
  const communityId = useInitialGroupId()
  return () => {
    const nextId = dispatch(openGroup(communityId))
    return () => void dispatch(openGroup(nextId))
  }
}
