import {readQuery} from '@/model/navigation/links/pathSegments'
import type {ScreenParams} from '@/model/navigation/routeState'
import {rootOfStack} from '@/model/navigation/stackRoots'
import {LinkTable, type LinkTarget} from './linkTable'

type AnyRoute = {name: string; params?: object; state?: AnyState}
type AnyState = {index?: number; routes: readonly AnyRoute[]; type?: string}
type PlacedScreen = {name: string; navigator: string; params: ScreenParams}

/** The open screen, then what lies beneath it: not every screen has an address of its own. */
const screensFromTop = (state: AnyState, navigator = ''): PlacedScreen[] => {
  const top = state.index ?? state.routes.length - 1
  const isStack = state.type === undefined || state.type === 'stack'
  return state.routes
    .slice(isStack ? 0 : top, top + 1)
    .reverse()
    .flatMap(({name, params, state: inner}) => {
      const own: ScreenParams = {...params}
      // A navigator that has not been drawn yet holds its screen among its parameters.
      const drawnLater =
        typeof own.screen === 'string'
          ? {
              routes: [
                {name: own.screen, params: typeof own.params === 'object' ? {...own.params} : {}},
              ],
            }
          : undefined
      // Or it tells of none, and what lies beneath would pass for the open screen.
      const root = rootOfStack(name)
      const nested = inner ?? drawnLater ?? (root ? {routes: [{name: root}]} : undefined)
      return [
        ...(nested ? screensFromTop(nested, name) : []),
        {name, navigator, params: nested ? {} : own},
      ]
    })
}

const isText = (value: unknown): value is string => typeof value === 'string' && value !== ''

const fillPattern = (
  {params: fixed = {}, pattern, query: taken}: LinkTarget,
  params: ScreenParams,
  known: ScreenParams,
) => {
  if (Object.entries(fixed).some(([name, value]) => params[name] !== value)) return undefined
  const names = [...pattern.matchAll(/:([^/]+)/g)].map(([, name]) => name)
  const ids = {...known, ...params}
  if (!names.every(name => isText(ids[name]))) return undefined
  const path = pattern.replace(/:([^/]+)/g, (_, name: string) =>
    encodeURIComponent(String(ids[name])),
  )
  const texts = Object.entries(params).filter(
    (entry): entry is [string, string] =>
      isText(entry[1]) && !names.includes(entry[0]) && !(entry[0] in fixed),
  )
  // What no link may bring would be lost when the page is loaded again.
  const query = readQuery(Object.fromEntries(texts), taken)
  const queryText = new URLSearchParams(query as Record<string, string>).toString()
  return queryText ? `${path}?${queryText}` : path
}

const pathOfScreen = ({name, navigator, params}: PlacedScreen, known: ScreenParams) => {
  if (name === 'LoginScreen') {
    if (isText(params.redirect)) return `/${params.redirect}`
    return params.mode === 'login' ? '/login' : '/'
  }
  if (name === 'ControlsScreen' || navigator === 'ControlsScreen') {
    return fillPattern({pattern: '/developer/controls', screens: [name]}, params, {})
  }
  const targets = LinkTable.filter(({screens}) => screens.at(-1) === name)
  const inPlace = targets.filter(({screens}) => screens.at(-2) === navigator)
  const withFixed = (target: LinkTarget) => Object.keys(target.params ?? {}).length
  return [...inPlace, ...targets]
    .sort((a, b) => withFixed(b) - withFixed(a))
    .map(target => fillPattern(target, params, known))
    .find(path => path !== undefined)
}

/**
 * The address of what is open. `known` holds the ids that screens take from the store instead of
 * their parameters.
 */
export const pathOfState = (state: AnyState, known: {communityId?: string}) => {
  for (const screen of screensFromTop(state)) {
    // Someone who has not joined the group sees its event under the group's page.
    const {discoveryCommunityId: communityId, ...params} = screen.params
    const path =
      screen.name === 'PublicEventScreen' && communityId
        ? pathOfScreen(
            {name: 'EventScreen', navigator: 'EventsStack', params: {...params, communityId}},
            {},
          )
        : pathOfScreen(screen, known)
    if (path !== undefined) return path
  }
  return '/'
}
