import {type AuthRootState, selectActiveUserId} from '../auth/authSelectors'
import type {UserSettingsRecord} from '../auth/userSettingsRecord'
import {forgetGroupThreads} from '../chat/forgetGroupThreads'
import type {AppThunk} from '../store/thunk'
import {
  type CommunitiesRootState,
  selectActiveCommunityId,
  selectCommunityMember,
  selectCommunityMetadata,
} from './communitiesSelectors'
import {detachGroupEvents, detachGroupListeners} from './detachGroupListeners'
import {ActiveCommunityChanged, CompactCommunities, GroupLost} from './groupsActions'

/** For groups that the person left on another device, or was removed from. */
export const forgetLeftGroups =
  (
    settings: UserSettingsRecord,
  ): AppThunk<void, AuthRootState & Pick<CommunitiesRootState, 'communities'>> =>
  (dispatch, getState) => {
    const state = getState()
    const userId = selectActiveUserId(state)
    const leftIds = Object.keys(selectCommunityMetadata(state)).filter(
      communityId =>
        !settings.communities?.[communityId] && selectCommunityMember(state, communityId, userId),
    )
    dispatch(CompactCommunities(settings))
    // Another of their groups opens in its place.
    if (leftIds.includes(selectActiveCommunityId(state))) dispatch(ActiveCommunityChanged(''))
    for (const communityId of leftIds) {
      dispatch(forgetGroupThreads(communityId))
      dispatch(detachGroupEvents(communityId))
      dispatch(GroupLost({communityId}))
      detachGroupListeners(communityId)
    }
  }
