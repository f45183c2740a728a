import {
  type CommunitiesRootState,
  selectActiveCommunityId,
} from '@/model/groups/communitiesSelectors'
import {navigatorRef} from '@/model/navigation/RootNavigation'
import type {StateOfRoutes} from '@/model/navigation/routeState'
import {pathOfState} from './pathOfState'

/**
 * While Home shows a gate or loads its group, only `getState` contains the screens that it will
 * open.
 */
export const withPendingScreens = (state: StateOfRoutes): StateOfRoutes => {
  const open = state.routes[state.index ?? state.routes.length - 1]
  return open?.state || open?.params ? state : (navigatorRef.getState() ?? state)
}

/** The path of the open screen; '' before the first screen. */
export const pathOfOpenScreen = (state: Pick<CommunitiesRootState, 'communities'>) => {
  const screens = navigatorRef.isReady() ? navigatorRef.getRootState() : undefined
  return screens
    ? pathOfState(withPendingScreens(screens), {communityId: selectActiveCommunityId(state)})
    : ''
}
