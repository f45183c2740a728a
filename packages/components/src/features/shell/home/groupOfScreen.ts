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
import {isGroupSettings} from '../screens'

type HomeRootState = Pick<CommunitiesRootState, 'communities'> & UserSettingsRootState
type OpenScreens = {
  index?: number
  routes: readonly {key?: string; name: string; state?: OpenScreens}[]
}

/** The open Home, or outside of it, the open settings of a group. */
const findScreenOfGroup = (open: OpenScreens | undefined): {key?: string} | undefined => {
  const route = open?.routes[open.index ?? 0]
  const isFound = !route || route.name === 'Home' || isGroupSettings(route.name)
  return isFound ? route : findScreenOfGroup(route.state)
}

/**
 * The active group is the one of the screen in focus. A press activates it together with the screens that it opens: see
 * `navigateWith`. This activates it again when the user returns, for example by the browser's buttons to another
 * group's Home, or in "Discover" to the settings of a group, above which a notification has opened another one. Those
 * screens would otherwise change the wrong group.
 *
 * A group's pages in the user's account activate it themselves (`useMaybeUpdateActiveCommunity`), and `useActiveGroup`
 * replaces a group that the user has left.
 */
export const createGroupRestorer = ({
  dispatch,
  getState,
}: Pick<AppStore<HomeRootState>, 'dispatch' | 'getState'>) => {
  const groupOf = new Map<string | undefined, string>()
  let shownKey: string | undefined
  return (open: OpenScreens | undefined) => {
    const screen = findScreenOfGroup(open)
    const isShownAlready = screen?.key === shownKey
    shownKey = screen?.key
    // While another group opens, the old Home stays visible for a moment, and its state may still
    // change.
    if (!screen || (isShownAlready && groupOf.get(screen.key))) return
    const state = getState()
    const communityId = groupOf.get(screen.key)
    const isMember = !!communityId && selectActiveUserCommunityIds(state).includes(communityId)
    if (!isMember) groupOf.set(screen.key, selectActiveCommunityId(state))
    else if (communityId !== selectActiveCommunityId(state)) {
      dispatch(ActiveCommunityChanged(communityId))
    }
  }
}
