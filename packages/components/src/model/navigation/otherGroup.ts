import type {ScreenState} from './routeState'
import {isPersonalArea, rootOfStack, StackRoots} from './stackRoots'

type OpenScreen = {key?: string; name: string; params?: object}
type OpenState = {
  index?: number
  routes: readonly (OpenScreen & {state?: OpenState})[]
  type?: string
}

const findPersonalAreas = (open: OpenState | undefined): (OpenScreen & {state?: OpenState})[] => {
  const {index = 0, routes = []} = open ?? {}
  const areas = routes.slice(0, index + 1).filter(isPersonalArea)
  return areas.length || !routes[index] ? areas : findPersonalAreas(routes[index].state)
}

export const hasPersonalArea = (open: OpenState | undefined) => findPersonalAreas(open).length > 0

const topics = (screens: OpenScreen[]) => ({
  name: 'TopicsStack',
  state: {routes: [{name: StackRoots.TopicsStack}, ...screens]},
})

/**
 * The navigation state to open another group with. Home is rebuilt, because its open screens would
 * show and change the wrong group. Open personal screens stay below the new one.
 */
export const homeOfOtherGroup = (state: ScreenState, open: OpenState | undefined): ScreenState => {
  const areas = findPersonalAreas(open)
  const [{name, state: home}] = state.routes
  const tab = home?.routes[0]
  if (!tab || !areas.length) return state
  const [first, ...deeperScreens] = tab.state?.routes ?? []
  if (deeperScreens.length) {
    // The new state has the same first screen below it, and the user would have to go back from it twice.
    const isRepeated = ({name: area, state: inner}: (typeof areas)[number]) =>
      inner?.routes[inner.index ?? 0]?.name === rootOfStack(area) &&
      deeperScreens.some(screen => screen.name === area)
    const kept: OpenScreen[] = areas.filter(area => !isRepeated(area))
    const routes = [first, ...kept, ...deeperScreens]
    return {routes: [{name, state: {routes: [{...tab, state: {routes}}]}}]}
  }
  // The first screen of a tab can't have other screens below it.
  if (tab.name === 'TopicsStack') return state
  return {routes: [{name, state: {index: 1, routes: [topics(areas), tab]}}]}
}

/** Merges the state into the open navigators: routes that it doesn't replace stay mounted. */
export const mergeIntoOpenHome = (state: ScreenState, open: OpenState | undefined): ScreenState => {
  const routes = state.routes.map(route => {
    const openRoute = open?.routes.find(({name}) => name === route.name)
    const key = route.key ?? openRoute?.key
    if (!route.state) return {...route, key, params: route.params ?? openRoute?.params}
    // Params of an open navigator would reopen the screen that they last requested.
    return {...route, key, state: mergeIntoOpenHome(route.state, openRoute?.state)}
  })
  if (!open || open.type === 'stack') return {routes}
  const otherRoutes = open.routes.filter(({name}) => !routes.some(route => route.name === name))
  // React Navigation also accepts the state of open screens, though its types don't allow it.
  return {index: otherRoutes.length, routes: [...otherRoutes, ...routes] as ScreenState['routes']}
}
