import type {ScreenState} from './routeState'
import {isPersonalArea, StackRoots} from './stackRoots'

type OpenScreen = {name: string; params?: object}
type OpenState = {index?: number; routes: readonly (OpenScreen & {state?: OpenState})[]}

const findPersonalAreas = (open: OpenState | undefined): OpenScreen[] => {
  const {index = 0, routes = []} = open ?? {}
  const areas = routes.slice(0, index + 1).filter(isPersonalArea)
  return areas.length || !routes[index] ? areas : findPersonalAreas(routes[index].state)
}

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
  if (tab.name !== 'TopicsStack') {
    return {routes: [{name, state: {index: 1, routes: [topics(areas), tab]}}]}
  }
  // The first screen has nothing beneath it.
  const [, ...deeperScreens] = tab.state?.routes ?? []
  if (!deeperScreens.length) return state
  return {routes: [{name, state: {routes: [topics([...areas, ...deeperScreens])]}}]}
}
