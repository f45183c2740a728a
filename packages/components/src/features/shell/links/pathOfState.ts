import {readQuery} from '@/model/navigation/links/pathSegments'
import type {ScreenParams} from '@/model/navigation/routeState'
import {rootOfStack} from '@/model/navigation/stackRoots'
import {LinkTable, type LinkTarget} from './linkTable'

type AnyRoute = {name: string; params?: object; state?: AnyState}
type AnyState = {index?: number; routes: readonly AnyRoute[]; type?: string}
type PlacedScreen = {name: string; navigator: string; params: ScreenParams}

/** The open screen, followed by those below it, because not every screen has an address. */
const screensFromTop = (state: AnyState, navigator = ''): PlacedScreen[] => {
  const top = state.index ?? state.routes.length - 1
  const isStack = state.type === undefined || state.type === 'stack'
  return state.routes
    .slice(isStack ? 0 : top, top + 1)
    .reverse()
    .flatMap(({name, params, state: inner}) => {
      const routeParams: ScreenParams = {...params}
      // The params of a navigator that hasn't rendered yet contain the screen to open.
      const pending =
        typeof routeParams.screen === 'string'
          ? {
              routes: [
                {
                  name: routeParams.screen,
                  params: typeof routeParams.params === 'object' ? {...routeParams.params} : {},
                },
              ],
            }
          : undefined
      // A stack without such params opens its first screen. If that were missing here, the screen
      // below would count as the open one.
      const root = rootOfStack(name)
      const nested = inner ?? pending ?? (root ? {routes: [{name: root}]} : undefined)
      return [
        ...(nested ? screensFromTop(nested, name) : []),
        {name, navigator, params: nested ? {} : routeParams},
      ]
    })
}

const isText = (value: unknown): value is string => typeof value === 'string' && value !== ''

const fillPattern = (
  {params: fixed = {}, pattern, query: accepted}: LinkTarget,
  params: ScreenParams,
  storeIds: ScreenParams,
) => {
  if (Object.entries(fixed).some(([name, value]) => params[name] !== value)) return undefined
  const names = [...pattern.matchAll(/:([^/]+)/g)].map(([, name]) => name)
  const ids = {...storeIds, ...params}
  if (!names.every(name => isText(ids[name]))) return undefined
  const path = pattern.replace(/:([^/]+)/g, (_, name: string) =>
    encodeURIComponent(String(ids[name])),
  )
  const texts = Object.entries(params).filter(
    (entry): entry is [string, string] =>
      isText(entry[1]) && !names.includes(entry[0]) && !(entry[0] in fixed),
  )
  // Only includes params that the screen accepts from links: others would be lost on reload.
  const query = readQuery(Object.fromEntries(texts), accepted)
  const queryText = new URLSearchParams(query as Record<string, string>).toString()
  return queryText ? `${path}?${queryText}` : path
}

const pathOfScreen = ({name, navigator, params}: PlacedScreen, storeIds: ScreenParams) => {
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
    .map(target => fillPattern(target, params, storeIds))
    .find(path => path !== undefined)
}

/**
 * The path of the open screen. `storeIds` contains ids that screens read from the store instead of
 * their params.
 */
export const pathOfState = (state: AnyState, storeIds: {communityId?: string}) => {
  for (const screen of screensFromTop(state)) {
    // An event has the same path for non-members as for members.
    const {discoveryCommunityId: communityId, ...params} = screen.params
    const path =
      screen.name === 'PublicEventScreen' && communityId
        ? pathOfScreen(
            {name: 'EventScreen', navigator: 'EventsStack', params: {...params, communityId}},
            {},
          )
        : pathOfScreen(screen, storeIds)
    if (path !== undefined) return path
  }
  return '/'
}
