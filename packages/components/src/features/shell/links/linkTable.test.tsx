import {LoggingService} from '@/model/analytics/LoggingService'
import {ZorviRoutes} from '@/model/navigation/links/ZorviRoutes'
import {getActiveRouteName} from '@/model/navigation/routeState'
import {screensOfStack} from '../screens'
import {type LinkSession, openPath} from './openPath'
import {pathOfState} from './pathOfState'

const logger = new LoggingService()

const member: LinkSession = {
  communityIds: ['c1'],
  hasDeveloperPages: false,
  isSignedIn: true,
  isTest: false,
}

const ids: Record<string, string> = {communityId: 'c1'}
const pathOf = (pattern: string) =>
  pattern.replace(/:(\w+)/g, (_, name: string) => ids[name] ?? `${name}-1`)

const open = (path: string, session: Partial<LinkSession> = {}) => {
  const opened = openPath(path, {...member, ...session}, logger)
  return opened.type === 'screen' ? opened.state : undefined
}

const lastIndexes = (state: ReturnType<typeof open>): typeof state =>
  state && {
    ...state,
    index: state.index ?? state.routes.length - 1,
    routes: state.routes.map(route => ({...route, state: lastIndexes(route.state)})),
  }

/** Paths of screens that show another path in the address bar. */
const addressOf: Record<string, string> = {
  '/benefits/c1': '/groupSettings/c1',
  '/content/c1/album/albumId-1': '/groupSettings/c1/album/albumId-1',
  '/content/c1/album/albumId-1/remove': '/groupSettings/c1/album/albumId-1/remove',
  '/events/c1/eventId-1/draft': '/events/c1/eventId-1',
  '/events/c1/eventId-1/draft/edit': '/events/c1/eventId-1/edit',
  '/install': '/home',
  '/login': '/home',
  '/members/c1/email': '/members/c1',
}

describe.each([
  ['with a group', ['c1']],
  ['without a group', []],
])('for a user %s', (_, communityIds) => {
  const needsGroup = (pattern: string) => pattern.includes(':communityId') || pattern === '/home'

  it.each(
    Object.entries(ZorviRoutes).filter(
      ([, pattern]) => communityIds.length > 0 || !needsGroup(pattern),
    ),
  )('%s: %s opens a screen with the same address', (_name, pattern) => {
    const path = pathOf(pattern)
    const state = open(path, {communityIds})
    expect(getActiveRouteName(lastIndexes(state))).not.toBe('NotFoundScreen')
    const address = state && pathOfState(state, {communityId: 'c1'})
    expect(address).toBe(path === '/home' ? '/topics/c1' : (addressOf[path] ?? path))
  })
})

it('keeps the settings of the active group out of "My events", which stays open when a link opens another group', () => {
  const names = screensOfStack('MyEventsStack').map(([name]) => name)
  expect(names).toContain('EventScreen')
  expect(names).not.toContain('RolePermissionsScreen')
})
