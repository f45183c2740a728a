import {type LinkPath, matchPattern, readQuery} from '@/model/navigation/links/pathSegments'
import type {ScreenParams, ScreenState} from '@/model/navigation/routeState'
import {rootOfStack} from '@/model/navigation/stackRoots'
import {activeGate} from '../memberGates'
import {findHome, LinkTable, type LinkTarget, personalPlace} from './linkTable'

export const notFoundState: ScreenState = {routes: [{name: 'NotFoundScreen'}]}

const placeOf = (screens: string[], hasGroups: boolean) =>
  screens.flatMap(name => {
    if (name !== personalPlace) return [name]
    // Whoever is stopped at a group's gate still reaches the settings, and the way out.
    return hasGroups && !activeGate.current ? ['Home', 'TopicsStack'] : ['DiscoveryStack']
  })

/** The screen inside its navigators, each stack's first screen beneath it. */
export const stateOfScreen = (screens: string[], params?: ScreenParams): ScreenState => {
  const [name, ...inner] = screens
  if (!inner.length) return {routes: [params ? {name, params} : {name}]}
  const state = stateOfScreen(inner, params)
  const root = rootOfStack(name)
  if (root && inner[0] !== root) state.routes.unshift({name: root})
  return {routes: [{name, state}]}
}

type Match = {ids: Record<string, string>; target: LinkTarget}

/** Of two patterns that match, the one with a word where the other has an id. */
const isMoreExact = (a: LinkTarget, b: LinkTarget) => {
  // "~" sorts after every word.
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

/** Whether a path leads to an area of the person's own, which lies among the tabs of their group. */
export const isPersonalPath = ({segments}: LinkPath) =>
  !!segments && findTarget(segments)?.target.screens.includes(personalPlace) === true

/** What the table says, whoever asks. */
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
      placeOf(match.target.screens, hasGroups),
      Object.keys(params).length ? params : undefined,
    ),
  }
}

/** A screen in its own stack, for whoever comes from where it can't be opened. */
export const stateOfScreenAtHome = (name: string, params: ScreenParams, hasGroups: boolean) => {
  const home = findHome(name)
  return home && stateOfScreen([...placeOf(home, hasGroups), name], params)
}
