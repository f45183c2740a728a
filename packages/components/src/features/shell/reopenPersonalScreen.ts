import {navigatorRef, RootNavigation} from '../navigation/RootNavigation'
import type {ScreenParams} from '../navigation/routeState'
import {TopNavStacks} from '../navigation/stackRoots'
import {stateOfScreen} from './links/screenState'

type OpenState = {
  index?: number
  routes: readonly {name: string; params?: object; state?: OpenState}[]
}

const openRoute = (state: OpenState | undefined) =>
  state?.routes[state.index ?? state.routes.length - 1]

/**
 * A gate takes the place of a group's tabs, with all that is open in them. Whoever is in one of
 * their own areas at that moment, such as the settings, goes on with it beside the group.
 */
export const reopenPersonalScreen = () => {
  // A gate that stood from the start took nobody's place.
  if (!navigatorRef.isReady()) return
  let route = openRoute(navigatorRef.getRootState())
  let area: string | undefined
  while (route?.state) {
    const {name} = route
    if (TopNavStacks.some(stack => stack === name)) area = name
    route = openRoute(route.state)
  }
  if (!area || !route) return
  const params: ScreenParams | undefined = route.params && {...route.params}
  RootNavigation.openExactly(stateOfScreen(['DiscoveryStack', area, route.name], params))
}
