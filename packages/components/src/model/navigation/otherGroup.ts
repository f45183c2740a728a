import type {ScreenState} from './routeState'
import {isPersonalArea, StackRoots} from './stackRoots'

type OpenScreen = {key?: string; name: string; params?: object}
type OpenState = {
  index?: number
  routes: readonly (OpenScreen & {state?: OpenState})[]
  type?: string
}

const findPersonalAreas = (open: OpenState | undefined): OpenScreen[] => {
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
 * The screens with which another group opens. Its home starts afresh: what was open of the last
 * group would show and change this one. What a person had open of their own stays beneath.
 */
export const homeOfOtherGroup = (state: ScreenState, open: OpenState | undefined): ScreenState => {
  const areas = findPersonalAreas(open)
  const [{name, state: home}] = state.routes
  const tab = home?.routes[0]
  if (!tab || !areas.length) return state
  const [first, ...deeperScreens] = tab.state?.routes ?? []
  if (deeperScreens.length) {
    const routes = [first, ...areas, ...deeperScreens]
    return {routes: [{name, state: {routes: [{...tab, state: {routes}}]}}]}
  }
  // The first screen has nothing beneath it.
  if (tab.name === 'TopicsStack') return state
  return {routes: [{name, state: {index: 1, routes: [topics(areas), tab]}}]}
}

/** The same screens in the home that is open: what they don't take the place of stays as it is. */
export const insideOpenHome = (state: ScreenState, open: OpenState | undefined): ScreenState => {
  const routes = state.routes.map(route => {
    const known = open?.routes.find(({name}) => name === route.name)
    const key = route.key ?? known?.key
    if (!route.state) return {...route, key, params: route.params ?? known?.params}
    // An open navigator's parameters would bring back the screen that was asked for last.
    return {...route, key, state: insideOpenHome(route.state, known?.state)}
  })
  if (!open || open.type === 'stack') return {routes}
  const beside = open.routes.filter(({name}) => !routes.some(route => route.name === name))
  // The library takes the state of an open screen as well; its types don't tell.
  return {index: beside.length, routes: [...beside, ...routes] as ScreenState['routes']}
}
