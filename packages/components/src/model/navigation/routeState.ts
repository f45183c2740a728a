import type {NavigationState, PartialState} from '@react-navigation/native'

export type ScreenParams = Record<string, unknown>
export type ScreenState = PartialState<NavigationState>

export type StateOfRoutes = {index?: number; name?: string; routes: readonly RouteOfState[]}
type RouteOfState = {name: string; params?: object; state?: StateOfRoutes}

const focusedRoute = (state: StateOfRoutes | undefined) => state?.routes[state.index ?? 0]

/** The deepest open screen, even if its stack hasn't rendered yet. */
export const getActiveRouteName = (state: StateOfRoutes | undefined): string | undefined => {
  let route = focusedRoute(state)
  while (route) {
    const inner = focusedRoute(route.state)
    if (!inner) {
      const screen: unknown = route.params && Reflect.get(route.params, 'screen')
      return typeof screen === 'string' && screen ? screen : route.name
    }
    route = inner
  }
  return undefined
}

/** Whether a stack contains the open screen, at any depth. */
export const isInsideStack = (state: StateOfRoutes | undefined, name: string): boolean => {
  const route = focusedRoute(state)
  return route !== undefined && (route.name === name || isInsideStack(route.state, name))
}

/** Whether the stack is the open one in this navigator or in the two levels below. */
export const ActiveRouteContains = (state: StateOfRoutes | undefined, name: string) => {
  const route = focusedRoute(state)
  return [state, route, focusedRoute(route?.state)].some(each => each?.name === name)
}

/** @public */
export const ActiveNavigationStack = (state: StateOfRoutes) => state.routes.map(route => route.name)
