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
 * The browser's back and forward buttons may return to the Home of another group. This activates
 * that group again, because Home's screens would otherwise change the wrong one.
 */
export const createGroupRestorer = ({
  dispatch,
  getState,
}: Pick<AppStore<HomeRootState>, 'dispatch' | 'getState'>) => {
  const groupOf = new Map<string, string>()
  let shownKey: string | undefined
  return (open: OpenAreas | undefined) => {
    const area = open?.routes[open.index]
    const isShownAlready = area?.key === shownKey
    shownKey = area?.key
    // While another group opens, the old Home stays visible for a moment, and its state may still
    // change.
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
