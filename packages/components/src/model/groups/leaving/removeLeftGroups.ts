import {uniq} from 'es-toolkit/array/uniq'
import {type AuthRootState, selectActiveUserId} from '@/model/auth/authSelectors'
import type {UserSettingsRecord} from '@/model/auth/settings/userSettingsRecord'
import {removeChatsOfGroup} from '@/model/chat/removeChatsOfGroup'
import type {AppThunk} from '@/model/store/thunk'
import {
  type CommunitiesRootState,
  selectActiveCommunityId,
  selectCommunityMember,
  selectCommunityMetadata,
} from '../communitiesSelectors'
import {ActiveCommunityChanged, CompactCommunities, GroupLost} from '../groupsActions'
import {detachGroupEvents, detachGroupListeners} from './detachGroupListeners'

/** Removes the groups that the user has left on another device or was removed from. */
export const removeLeftGroups =
  (
    settings: UserSettingsRecord,
    /** The user's previous groups. A group that was just opened may not have any other data yet. */
    formerIds: readonly string[] = [],
  ): AppThunk<void, AuthRootState & Pick<CommunitiesRootState, 'communities'>> =>
  (dispatch, getState) => {
    const state = getState()
    const userId = selectActiveUserId(state)
    const knownIds = Object.keys(selectCommunityMetadata(state)).filter(communityId =>
      selectCommunityMember(state, communityId, userId),
    )
    const leftIds = uniq([...formerIds, ...knownIds]).filter(
      communityId => !settings.communities?.[communityId],
    )
    dispatch(CompactCommunities(settings))
    // The app then opens another group.
    if (leftIds.includes(selectActiveCommunityId(state))) dispatch(ActiveCommunityChanged(''))
    for (const communityId of leftIds) {
      dispatch(removeChatsOfGroup(communityId))
      dispatch(detachGroupEvents(communityId))
      dispatch(GroupLost({communityId}))
      detachGroupListeners(communityId)
    }
  }
