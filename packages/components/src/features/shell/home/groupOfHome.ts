import {
  selectActiveUserCommunityIds,
  type UserSettingsRootState,
} from '@/model/auth/settings/userSettingsSelectors'
import {
  type CommunitiesRootState,
  selectActiveCommunityId,
} from '@/model/groups/communitiesSelectors'
import {ActiveCommunityChanged} from '@/model/groups/groupsActions'
import type {AppStore} from '@/model/store/store'

type HomeRootState = Pick<CommunitiesRootState, 'communities'> & UserSettingsRootState
type OpenAreas = {index: number; routes: readonly {key: string; name: string}[]}

/**
 * A browser's buttons bring back a home that was left for another group's. Its group has to come
 * along, or the screens of one group would change the other.
 */
export const followGroupOfHome = ({
  dispatch,
  getState,
}: Pick<AppStore<HomeRootState>, 'dispatch' | 'getState'>) => {
  const groupOf = new Map<string, string>()
  let shownKey: string | undefined
  return (open: OpenAreas | undefined) => {
    const area = open?.routes[open.index]
    const isShownAlready = area?.key === shownKey
    shownKey = area?.key
    // Whoever opens another group sees the old home for a moment more, and things still happen there.
    if (area?.name !== 'Home' || (isShownAlready && groupOf.get(area.key))) return
    const state = getState()
    const communityId = groupOf.get(area.key)
    const isMember = !!communityId && selectActiveUserCommunityIds(state).includes(communityId)
    if (!isMember) groupOf.set(area.key, selectActiveCommunityId(state))
    else if (communityId !== selectActiveCommunityId(state)) {
      dispatch(ActiveCommunityChanged(communityId))
    }
  }
}
