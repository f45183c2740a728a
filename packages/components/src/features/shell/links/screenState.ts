import {type LinkPath, matchPattern, readQuery} from '@/model/navigation/links/pathSegments'
import type {ScreenParams, ScreenState} from '@/model/navigation/routeState'
import {isPersonalArea, rootOfStack} from '@/model/navigation/stackRoots'
import {activeGate} from '../memberGates'
import {findPathToStackOf, LinkTable, type LinkTarget, personalParent} from './linkTable'

export const notFoundState: ScreenState = {routes: [{name: 'NotFoundScreen'}]}

const resolvePersonalParent = (screens: string[], hasGroups: boolean) =>
  screens.flatMap(name => {
    if (name !== personalParent) return [name]
    // While a gate replaces the tabs, personal screens open outside of the group, so that the
    // settings and signing out stay reachable.
    return hasGroups && !activeGate.current ? ['Home', 'TopicsStack'] : ['DiscoveryStack']
  })

/** The navigation state of a screen in its navigators, with each stack's first screen below it. */
export const stateOfScreen = (screens: string[], params?: ScreenParams): ScreenState => {
  const [name, ...inner] = screens
  if (!inner.length) return {routes: [params ? {name, params} : {name}]}
  const state = stateOfScreen(inner, params)
  const root = rootOfStack(name)
  // Going back from a personal screen leads to the gate, not to the group search.
  const isAboveGate =
    !!activeGate.current && name === 'DiscoveryStack' && isPersonalArea({name: inner[0]})
  if (root && inner[0] !== root && !isAboveGate) state.routes.unshift({name: root})
  return {routes: [{name, state}]}
}

type Match = {ids: Record<string, string>; target: LinkTarget}

/** Prefers a pattern with a literal segment where the other one has an id. */
const isMoreExact = (a: LinkTarget, b: LinkTarget) => {
  // "~" sorts after all letters.
  const [first, second] = [a, b].map(({pattern}) => pattern.replace(/:[^/]+/g, '~'))
  return first < second
}

const findTarget = (segments: string[]): Match | undefined => {
  let best: Match | undefined
  for (const target of LinkTable) {
    const ids = matchPattern(target.pattern, segments)
    if (ids && (!best || isMoreExact(target, best.target))) best = {ids, target}
  }
  return best
}

/**
 * Whether a path leads to a personal screen. For users with a group, these are inside the group's
 * tabs.
 */
export const isPersonalPath = ({segments}: LinkPath) =>
  !!segments && findTarget(segments)?.target.screens.includes(personalParent) === true

/** Looks up a path in the link table, regardless of the session. */
export const stateFromPath = ({query, segments}: LinkPath, hasGroups: boolean) => {
  const match = segments && findTarget(segments)
  if (!match) return undefined
  const params: ScreenParams = {
    ...readQuery(query, match.target.query),
    ...match.target.params,
    ...match.ids,
  }
  return {
    params,
    state: stateOfScreen(
      resolvePersonalParent(match.target.screens, hasGroups),
      Object.keys(params).length ? params : undefined,
    ),
  }
}

/** A screen in its main stack, for when the open navigators don't contain it. */
export const stateOfScreenAtHome = (name: string, params: ScreenParams, hasGroups: boolean) => {
  const home = findPathToStackOf(name)
  return home && stateOfScreen([...resolvePersonalParent(home, hasGroups), name], params)
}
