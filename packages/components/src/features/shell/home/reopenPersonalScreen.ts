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

const openRoute = (state: OpenState | undefined) =>
  state?.routes[state.index ?? state.routes.length - 1]

/** What is open in a navigator; one that was never drawn keeps in its parameters what is to open. */
const insideOf = ({params, state}: OpenState['routes'][number]): OpenState | undefined => {
  const {params: inner, screen: name}: ScreenParams = {...params}
  if (state || typeof name !== 'string') return state
  return {routes: [{name, params: inner ? {...inner} : undefined}]}
}

const findPersonalScreenIn = (state: OpenState | undefined) => {
  let route = openRoute(state)
  let area: (typeof TopNavScreens)[number] | undefined
  for (let inside = route && insideOf(route); route && inside; inside = route && insideOf(route)) {
    const {name} = route
    area = TopNavScreens.find(stack => stack === name) ?? area
    route = openRoute(inside)
  }
  if (!area || !route) return undefined
  const params: ScreenParams | undefined = route.params && {...route.params}
  return {area, name: route.name, params}
}

/**
 * The screen that is open, as long as it stands in an area of the person's own. An area's first screen
 * is known to its own navigator alone; what is to open in a home whose tabs were never drawn, to the
 * container alone.
 */
const findPersonalScreen = () =>
  findPersonalScreenIn(navigatorRef.getRootState()) ?? findPersonalScreenIn(navigatorRef.getState())

/** The open area with the way to it, whose keys keep its screen as it is, with all that was typed. */
const homeWithOpenArea = (area: string): ScreenState | undefined => {
  const home = openRoute(navigatorRef.getRootState())
  const tab = openRoute(home?.state)
  const open = tab?.state?.routes.find(({name}) => name === area)
  const root = tab && rootOfStack(tab.name)
  if (home?.name !== 'Home' || !open || !root) return undefined
  const inTab = {index: 1, routes: [{name: root}, open]} as ScreenState
  const routes = [{key: tab.key, name: tab.name, state: inTab}]
  return {routes: [{key: home.key, name: 'Home', state: {routes}}]}
}

/**
 * The home of the next group, where somebody's group is gone. Their own areas stay open, but for what
 * they showed of that group.
 */
export const homeWithoutGroup = (communityId: string): ScreenState => {
  const personal = findPersonalScreen()
  if (!personal) return {routes: [{name: 'Home'}]}
  const {area, name, params} = personal
  if (params?.communityId === communityId) {
    return stateOfScreen(['Home', 'TopicsStack', area, StackRoots[area]])
  }
  return homeWithOpenArea(area) ?? stateOfScreen(['Home', 'TopicsStack', area, name], params)
}

/** What the tabs had open would lead away from the gate again whenever somebody comes back to it. */
export const forgetTabs = () => {
  const root = navigatorRef.getRootState()
  if (!root) return
  const routes = root.routes.map(route =>
    route.name === 'Home' ? {...route, params: undefined, state: undefined} : route,
  )
  navigatorRef.resetRoot({...root, routes} as NavigationState)
}

/**
 * A gate takes the place of a group's tabs, with all that is open in them. Whoever is in one of
 * their own areas at that moment, such as the settings, goes on with it beside the group, and back
 * from there to the gate.
 */
export const reopenPersonalScreen = () => {
  // A gate that stood from the start took nobody's place.
  if (!navigatorRef.isReady()) return
  const personal = findPersonalScreen()
  if (!personal) return
  const {area, name, params} = personal
  forgetTabs()
  // Without the stack's own first screen beneath, which would show groups to find.
  const state = stateOfScreen([area, name], params)
  RootNavigation.openExactly({routes: [{name: 'DiscoveryStack', state}]})
}

const findEventIn = (state: OpenState | undefined, communityId: string) => {
  let route = openRoute(state)
  while (route?.state) route = openRoute(route.state)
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
 * Who has to pay for a group first sees its events as everybody from outside does, also where the link
 * was quicker than the gate.
 */
export const reopenEvent = (communityId: string) => {
  const reopen = () => {
    const link =
      findEventIn(navigatorRef.getRootState(), communityId) ??
      findEventIn(navigatorRef.getState(), communityId)
    if (!link) return
    forgetTabs()
    openAppLink(link)
  }
  if (!navigatorRef.isReady()) return navigatorRef.addListener('ready', reopen)
  reopen()
  return undefined
}

/** The same for whoever has left their last group, but for what it showed of that group. */
export const reopenWithoutGroups = () => {
  const personal = navigatorRef.isReady() && findPersonalScreen()
  if (!personal) return
  const {area, name, params} = personal
  RootNavigation.openExactly(
    params?.communityId
      ? stateOfScreen(['DiscoveryStack', area, StackRoots[area]])
      : stateOfScreen(['DiscoveryStack', area, name], params),
  )
}

/** The screen that is open in the group's tabs, for whoever is to come back to it. */
export const findGroupScreen = (): ScreenState | undefined => {
  if (!navigatorRef.isReady()) return undefined
  const names: string[] = []
  let params: ScreenParams | undefined
  let route = openRoute(navigatorRef.getRootState())
  while (route) {
    names.push(route.name)
    params = route.params && {...route.params}
    route = openRoute(route.state)
  }
  return names[0] === 'Home' && names.length > 2 ? stateOfScreen(names, params) : undefined
}

export const isAtMembers = () => {
  const open = navigatorRef.isReady() ? navigatorRef.getCurrentRoute()?.name : undefined
  return open === 'MembersStack' || open === 'MembersScreen'
}
