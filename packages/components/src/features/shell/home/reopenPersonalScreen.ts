import type {NavigationState} from '@react-navigation/native'
import {openAppLink} from '@/model/navigation/links/appLinks'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {navigatorRef, RootNavigation} from '@/model/navigation/RootNavigation'
import type {ScreenParams, ScreenState} from '@/model/navigation/routeState'
import {rootOfStack, StackRoots, TopNavScreens} from '@/model/navigation/stackRoots'
import {stateOfScreen} from '../links/screenState'

type OpenState = {
  index?: number
  routes: readonly {key?: string; name: string; params?: object; state?: OpenState}[]
}

const getOpenRoute = (state: OpenState | undefined) =>
  state?.routes[state.index ?? state.routes.length - 1]

/**
 * The state inside a route. Until a navigator has rendered, its params contain the screen to open.
 */
const getInnerState = ({params, state}: OpenState['routes'][number]): OpenState | undefined => {
  const {params: inner, screen: name}: ScreenParams = {...params}
  if (state || typeof name !== 'string') return state
  return {routes: [{name, params: inner ? {...inner} : undefined}]}
}

const findPersonalScreenIn = (state: OpenState | undefined) => {
  let route = getOpenRoute(state)
  let area: (typeof TopNavScreens)[number] | undefined
  for (
    let inside = route && getInnerState(route);
    route && inside;
    inside = route && getInnerState(route)
  ) {
    const {name} = route
    area = TopNavScreens.find(stack => stack === name) ?? area
    route = getOpenRoute(inside)
  }
  if (!area || !route) return undefined
  const params: ScreenParams | undefined = route.params && {...route.params}
  return {area, name: route.name, params}
}

/**
 * The open screen, if it belongs to a personal stack. `getRootState` includes a stack's initial
 * screen; `getState` has the screen to open in a Home whose tabs haven't rendered yet.
 */
const findPersonalScreen = () =>
  findPersonalScreenIn(navigatorRef.getRootState()) ?? findPersonalScreenIn(navigatorRef.getState())

/**
 * The state of Home with the open personal stack. Keeps the route keys, so that the screen stays
 * mounted with everything typed in it.
 */
const buildHomeWithArea = (area: string): ScreenState | undefined => {
  const home = getOpenRoute(navigatorRef.getRootState())
  const tab = getOpenRoute(home?.state)
  const open = tab?.state?.routes.find(({name}) => name === area)
  const root = tab && rootOfStack(tab.name)
  if (home?.name !== 'Home' || !open || !root) return undefined
  const inTab = {index: 1, routes: [{name: root}, open]} as ScreenState
  const routes = [{key: tab.key, name: tab.name, state: inTab}]
  return {routes: [{key: home.key, name: 'Home', state: {routes}}]}
}

/**
 * The new state of Home when the user is no longer in its group. Keeps the open personal screen,
 * unless it shows that group.
 */
export const buildHomeWithoutGroup = (communityId: string): ScreenState => {
  const personal = findPersonalScreen()
  if (!personal) return {routes: [{name: 'Home'}]}
  const {area, name, params} = personal
  if (params?.communityId === communityId) {
    return stateOfScreen(['Home', 'TopicsStack', area, StackRoots[area]])
  }
  return buildHomeWithArea(area) ?? stateOfScreen(['Home', 'TopicsStack', area, name], params)
}

/**
 * Without this, the tabs' navigation state would lead away from the gate whenever the user returns
 * to it.
 */
export const clearTabs = () => {
  const root = navigatorRef.getRootState()
  if (!root) return
  const routes = root.routes.map(route =>
    route.name === 'Home' ? {...route, params: undefined, state: undefined} : route,
  )
  navigatorRef.resetRoot({...root, routes} as NavigationState)
}

/**
 * A gate replaces a group's tabs and all screens in them. An open personal screen, such as the
 * settings, is reopened outside of the group; going back from it leads to the gate.
 */
export const reopenPersonalScreen = () => {
  // At the app's start, the gate hasn't replaced anything.
  if (!navigatorRef.isReady()) return
  const personal = findPersonalScreen()
  if (!personal) return
  const {area, name, params} = personal
  clearTabs()
  // Omits DiscoveryStack's first screen: going back must lead to the gate, not to the group search.
  const state = stateOfScreen([area, name], params)
  RootNavigation.openExactly({routes: [{name: 'DiscoveryStack', state}]})
}

const findEventIn = (state: OpenState | undefined, communityId: string) => {
  let route = getOpenRoute(state)
  while (route?.state) route = getOpenRoute(route.state)
  const params: ScreenParams = {...route?.params}
  const {eventId, inviteId} = params
  if (params.communityId !== communityId || typeof eventId !== 'string') return undefined
  return ZorviLinks.Event_Details(
    communityId,
    eventId,
    typeof inviteId === 'string' ? inviteId : undefined,
  )
}

/**
 * Users who must pay before entering a group see its events like non-members. Reopens such an event
 * if a link opened it before the gate appeared.
 */
export const reopenEvent = (communityId: string) => {
  const reopen = () => {
    const link =
      findEventIn(navigatorRef.getRootState(), communityId) ??
      findEventIn(navigatorRef.getState(), communityId)
    if (!link) return
    clearTabs()
    openAppLink(link)
  }
  if (!navigatorRef.isReady()) return navigatorRef.addListener('ready', reopen)
  reopen()
  return undefined
}

/**
 * Keeps the open personal screen when the user has left their last group, unless it shows a group.
 */
export const reopenPersonalScreenWithoutGroups = () => {
  const personal = navigatorRef.isReady() && findPersonalScreen()
  if (!personal) return
  const {area, name, params} = personal
  RootNavigation.openExactly(
    params?.communityId
      ? stateOfScreen(['DiscoveryStack', area, StackRoots[area]])
      : stateOfScreen(['DiscoveryStack', area, name], params),
  )
}

/** The open screen in the group's tabs, to return to it later. */
export const findGroupScreen = (): ScreenState | undefined => {
  if (!navigatorRef.isReady()) return undefined
  const names: string[] = []
  let params: ScreenParams | undefined
  let route = getOpenRoute(navigatorRef.getRootState())
  while (route) {
    names.push(route.name)
    params = route.params && {...route.params}
    route = getOpenRoute(route.state)
  }
  return names[0] === 'Home' && names.length > 2 ? stateOfScreen(names, params) : undefined
}

/** The screen for Home's tabs to open. A link replaces it even while a gate is shown instead of the tabs. */
export const getHomeParams = () =>
  navigatorRef.getRootState()?.routes.find(({name}) => name === 'Home')?.params

export const isAtMembers = () => {
  const open = navigatorRef.isReady() ? navigatorRef.getCurrentRoute()?.name : undefined
  return open === 'MembersStack' || open === 'MembersScreen'
}
