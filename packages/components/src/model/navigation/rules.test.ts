import {DetectInApp} from '@/model/device/DetectInApp'
import {GetRedirectType} from './links/GetRedirectType'
import {ActiveRouteContains, getActiveRouteName, isInsideStack} from './routeState'

it('finds the open screen even in a stack that has not rendered yet', () => {
  const tabs = {index: 0, routes: [{name: 'EventsStack', params: {screen: 'EventScreen'}}]}
  const drawer = {index: 1, routes: [{name: 'DiscoveryStack'}, {name: 'Home', state: tabs}]}
  expect(getActiveRouteName(drawer)).toBe('EventScreen')
  expect(ActiveRouteContains(drawer, 'EventsStack')).toBe(true)
  expect(ActiveRouteContains(drawer, 'DiscoveryStack')).toBe(false)
})

it('counts a stack as open only if it contains the open screen', () => {
  const group = {index: 1, routes: [{name: 'GroupSettingsScreen'}, {name: 'GroupAdminStack'}]}
  const tabs = {
    index: 0,
    routes: [{name: 'GroupSettingsStack', state: group}, {name: 'EventsStack'}],
  }
  const home = (index: number) => ({routes: [{name: 'Home', state: {...tabs, index}}]})
  expect(isInsideStack(home(0), 'GroupAdminStack')).toBe(true)
  expect(isInsideStack(home(1), 'GroupAdminStack')).toBe(false)
})

const iPhone = 'Mozilla/5.0 (iPhone; CPU iPhone OS 17_0 like Mac OS X) AppleWebKit/605.1.15'

it.each([
  ['', 'other', false],
  [`${iPhone} Version/17.0 Mobile/15E148 Safari/604.1`, 'safari', false],
  [`${iPhone} Mobile/15E148 [FBAN/FBIOS;FBAV/1.0]`, 'facebook', true],
  ['Mozilla/5.0 (Linux; Android 14; wv) Chrome/120.0 Mobile Instagram 300', 'instagram', true],
])('"%s" is %s', (userAgent, browser, isInApp) =>
  expect(new DetectInApp(userAgent)).toMatchObject({browser, isInApp}),
)

it.each([
  ['/event/e1', {eventId: 'e1', type: 'event'}],
  ['/events/c1/e1', {communityId: 'c1', eventId: 'e1', type: 'event'}],
  ['/events/c1', {communityId: 'c1', type: 'community'}],
  ['/g/c1?inviteId=i1', {inviteId: 'i1', type: 'invite'}],
  ['/invite/i1', {inviteId: 'i1', type: 'invite'}],
  ['zorvi://groupSettings/c1/roles', {communityId: 'c1', type: 'community'}],
  ['/account/edit', {type: 'none'}],
])('%s leads to %j', (path, expected) => expect(GetRedirectType(path)).toEqual(expected))
