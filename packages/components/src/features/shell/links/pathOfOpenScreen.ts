import {
  type CommunitiesRootState,
  selectActiveCommunityId,
} from '@/model/groups/communitiesSelectors'
import {navigatorRef} from '@/model/navigation/RootNavigation'
import type {StateOfRoutes} from '@/model/navigation/routeState'
import {pathOfState} from './pathOfState'

/**
 * What a home is to open behind a gate, or once its group is known, the container alone knows until
 * something moves.
 */
export const withWaitingScreens = (state: StateOfRoutes): StateOfRoutes => {
  const open = state.routes[state.index ?? state.routes.length - 1]
  return open?.state || open?.params ? state : (navigatorRef.getState() ?? state)
}

/** Leads back to where the person is; empty before there are screens. */
export const pathOfOpenScreen = (state: Pick<CommunitiesRootState, 'communities'>) => {
  const screens = navigatorRef.isReady() ? navigatorRef.getRootState() : undefined
  return screens
    ? pathOfState(withWaitingScreens(screens), {communityId: selectActiveCommunityId(state)})
    : ''
}
