/*
 * Checks both directions between addresses and screens: `openPath` turns a path into a navigation
 * state, and `pathOfState` turns a state back into an address. Most cases are table rows whose
 * result is flattened into one line of text, so a row compares nested navigators, stack order and
 * params at once. Sessions default to a member of c1 and running, which makes c9 a group that the
 * user hasn't joined. The paywall cases set the shared `activeGate` and clear it again.
 */
import {LoggingService} from '@/model/analytics/LoggingService'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {DAY} from '@/model/time/durations'
import {activeGate} from '../memberGates'
import {type LinkSession, openPath} from './openPath'
import {pathOfState} from './pathOfState'

const logger = new LoggingService()

/**
 * The session is spread last, so a test overrides only the fields it names. With `isTest` and
 * `hasDeveloperPages` off, /reset, /signin and /developer/controls fall through to the not-found
 * screen.
 */
const open = (path: string, session: Partial<LinkSession> = {}) =>
  openPath(
    path,
    {
      communityIds: ['c1', 'running'],
      hasDeveloperPages: false,
      isSignedIn: true,
      isTest: false,
      ...session,
    },
    logger,
  )

const visitor = {communityIds: [], isSignedIn: false}

/** The open screens in short: "Home > EventsStack > EventSummaryScreen, EventScreen{…}". */
const describeState = (state: unknown): string => {
  // A missing state or route list counts as empty and yields an empty text.
  const {routes = []} = (state ?? {}) as {
    routes?: {name: string; params?: object; state?: unknown}[]
  }
  return routes
    .map(({name, params, state: inner}) => {
      // Params keep their insertion order, so expected texts depend on how the code spreads them:
      // accepted query values come before path ids, as in {inviteId:i1,communityId:c1,eventId:e1}.
      // Without quotes, the number 1 and the text "1" look the same.
      const details = params ? JSON.stringify(params).replaceAll('"', '') : ''
      // A route with nested state shows only its children; its own params are dropped.
      return inner ? `${name} > ${describeState(inner)}` : name + details
    })
    .join(', ')
}

const screens = (path: string, session?: Partial<LinkSession>) => {
  const opened = open(path, session)
  // Results without a state are described by their type, such as signOut or nothing.
  return opened.type === 'screen' ? describeState(opened.state) : opened.type
}

it.each([
  ['/home', 'Home > TopicsStack > TopicsScreen'],
  ['/', 'Home'],
  [
    '/events/c1/e1?inviteId=i1',
    'Home > EventsStack > EventSummaryScreen, EventScreen{inviteId:i1,communityId:c1,eventId:e1}',
  ],
  [
    '/events/c9/e1?inviteId=i1',
    'DiscoveryStack > GroupDiscoveryScreen, GroupPageScreen{discoveryCommunityId:c9}, PublicEventScreen{inviteId:i1,discoveryCommunityId:c9,eventId:e1}',
  ],
  [
    '/events/c9/e1/chat',
    'DiscoveryStack > GroupDiscoveryScreen, GroupPageScreen{discoveryCommunityId:c9}, PublicEventScreen{discoveryCommunityId:c9,eventId:e1}, PublicEventChatScreen{threadId:e1}',
  ],
  [
    '/groupSettings/c1?referrer=CheckInMilestone',
    'Home > GroupSettingsStack > GroupSettingsScreen{referrer:CheckInMilestone,communityId:c1}',
  ],
  ['/topics/c9', 'DiscoveryStack > GroupDiscoveryScreen, GroupPageScreen{discoveryCommunityId:c9}'],
  [
    '/account/settings',
    'Home > TopicsStack > TopicsScreen, MyAccountStack > MyAccountScreen, MySettingsScreen',
  ],
  [
    '/directs/new',
    'Home > TopicsStack > TopicsScreen, DirectChatStack > DirectChatSummaryScreen, NewChatScreen',
  ],
  ['/invite/abc', 'InviteStack > PersonalInvitationScreen{inviteId:abc}'],
  ['/g/c9?inviteId=abc', 'InviteStack > PersonalInvitationScreen{communityId:c9,inviteId:abc}'],
  // A group id may end with the name of a path segment.
  [
    '/topics/running/t1?inviteId=abc',
    'Home > TopicsStack > TopicsScreen, TopicsChatScreen{communityId:running,threadId:t1}',
  ],
  ['/nowhere', 'NotFoundScreen'],
  ['/signout', 'signOut'],
  ['/signout/now', 'NotFoundScreen'],
  ['/signin?email=a', 'NotFoundScreen'],
  ['/reset', 'NotFoundScreen'],
  ['/developer/controls', 'NotFoundScreen'],
])('opens %s for a member', (path, expected) => expect(screens(path)).toBe(expected))

// The redirect keeps the query but loses its leading slash. Paths that work without an account,
// such as invitations, must be resolved before the login fallback.
it.each([
  ['/', 'SignedOutStack > LoginScreen{mode:registration}'],
  ['/login', 'SignedOutStack > LoginScreen{mode:login}'],
  [
    '/login?email=ann%40zorvi.example',
    'SignedOutStack > LoginScreen{email:ann@zorvi.example,mode:login}',
  ],
  [
    '/events/c1/e1?inviteId=i1',
    'SignedOutStack > LoginScreen{mode:registration,redirect:events/c1/e1?inviteId=i1}',
  ],
  ['/invite/abc', 'InviteStack > PersonalInvitationScreen{inviteId:abc}'],
  ['/signout', 'nothing'],
])('opens %s for a signed-out user', (path, expected) =>
  expect(screens(path, visitor)).toBe(expected),
)

/**
 * Computed once, so the path and the expected text contain the same number.
 */
const soon = Date.now() + DAY

it.each([
  [
    'a code that another user requested',
    '/account/phone/verify/code?phoneNumber=1&verificationId=v',
  ],
  ['the claim that a number is verified', '/account/phone/verify/confirm?isVerified=true'],
  ['a list of members', '/members/c1/u1?moreMembersList=u2&disableChat=1'],
  ['an invalid day', '/events/c1/add?dateTimestamp=99999999999999999999'],
])('ignores link parameters with %s', (_, path) => {
  // Compares with the same path minus its query, so a row passes only if the parameters leave no
  // trace in the state.
  expect(screens(path)).toBe(screens(path.replace(/\?.*/, '')))
})

// The trailing comma makes sure that the number ends there and that another param follows.
it('passes a new event’s day from the link', () =>
  expect(screens(`/events/c1/add?dateTimestamp=${soon}`)).toContain(`{dateTimestamp:${soon},`))

// An unusable id rejects the whole link, even if it is only in the query, as in the last row. %2F
// decodes to a slash, and a lone % is an incomplete escape.
it.each([
  '/g/x%2Fy',
  '/g/50%25%',
  '/g/50%',
  '/g/constructor',
  '/events/c1/a.b',
  '/events/c1/__proto__',
  '/events/c1/e1?inviteId=a%2Fb',
])('rejects an id that can’t be a database key: %s', path =>
  expect(screens(path)).toBe('NotFoundScreen'),
)

describe('while a member has to pay for the group first', () => {
  beforeEach(() => {
    activeGate.current = {communityId: 'c1', name: 'GroupPaywallScreen'}
  })
  // The gate is module state, so leaving it set would change the results of later tests.
  afterEach(() => {
    activeGate.current = null
  })

  it('opens its events as for non-members', () => {
    // Membership alone isn't enough: c1 is in the session's groups, but its gate is active. The
    // other group, running, still opens normally.
    expect(screens('/events/c1/e1')).toContain('PublicEventScreen')
    expect(screens('/events/running/e1')).toContain('EventsStack')
  })

  // The exact match also proves that no GroupDiscoveryScreen lies below, so going back leads to
  // the gate.
  it('opens personal screens directly above the paywall', () =>
    expect(screens('/directs')).toBe('DiscoveryStack > DirectChatStack > DirectChatSummaryScreen'))
})

it('activates the group and the event of a member’s link', () => {
  expect(open('/events/c1/e1')).toMatchObject({communityId: 'c1', eventId: 'e1'})
  expect(open('/g/c1')).not.toHaveProperty('communityId')
})

/**
 * Base64 can contain +, / and =, and a plain + in a query would be read as a space, hence the
 * encoding.
 */
const payoutState = (metadata: object) =>
  `/stripe/oauth/success?state=${encodeURIComponent(`alpha:c1:secret:ios:${btoa(JSON.stringify(metadata))}`)}`

// Only the start of the text is compared. Without a group id the draft opens outside of Home, and
// an unknown type gives no redirect, so the current screen stays.
it.each([
  [{communityId: 'c1', eventId: 'e1', type: 'resume-draft'}, 'Home > EventsStack'],
  [{eventId: 'e1', type: 'resume-draft'}, 'DiscoveryStack'],
  [{type: 'unheard-of'}, 'nothing'],
])('returns to the draft after connecting a payout account: %j', (metadata, expected) =>
  expect(screens(payoutState(metadata)).startsWith(expected)).toBe(true),
)

// The ids come from the second `openPath` call, which resolves the redirect like an ordinary link.
it('activates the draft’s group after connecting a payout account', () =>
  expect(open(payoutState({communityId: 'c1', eventId: 'e1', type: 'resume-draft'}))).toMatchObject(
    {communityId: 'c1', eventId: 'e1'},
  ))

it('builds links with encoded ids, and requires each of them', () => {
  expect(ZorviLinks.GroupPage('x/y')).toBe('/g/x%2Fy')
  // An empty group id selects the address without a group, whereas the topic link below throws and
  // names the missing id.
  expect(ZorviLinks.Event_Details('', 'e1', 'a&b')).toBe('/event/e1?inviteId=a%26b')
  expect(() => ZorviLinks.Topics_OneTopic('', 't1')).toThrow('communityId')
  expect(ZorviLinks.MyAccount_PhoneNumberVerificationCode({phoneNumber: '+1'})).toBe(
    '/account/phone/verify/code?phoneNumber=%2B1',
  )
})

/**
 * The last route given is the open one.
 */
const navigatorState = (type: string, ...routes: object[]) => ({
  index: routes.length - 1,
  routes,
  type,
})

// The store's group is c1 in each row, but a screen's own params win. An event with communityId ''
// therefore can't fill a pattern with a group, and gets /myEvents/e1 instead of an address in c1.
it.each([
  [
    'shows the address of the screen below for one without an address',
    navigatorState('stack', {name: 'GroupAdminScreen'}, {name: 'PaymentsDashboardScreen'}),
    '/groupSettings/c1/admin',
  ],
  [
    'shows the address of the first screen for a stack that has not rendered yet',
    navigatorState('stack', {name: 'NotificationCenterScreen'}, {name: 'GroupAdminStack'}),
    '/groupSettings/c1/admin',
  ],
  [
    'shows a personal address for an event without a group',
    navigatorState('stack', {name: 'EventScreen', params: {communityId: '', eventId: 'e1'}}),
    '/myEvents/e1',
  ],
  [
    'includes the group for an event of a group that the user has not joined',
    navigatorState('stack', {
      name: 'PublicEventScreen',
      params: {discoveryCommunityId: 'c9', eventId: 'e1'},
    }),
    '/events/c9/e1',
  ],
  [
    'keeps the requested address on the login screen',
    navigatorState('stack', {name: 'LoginScreen', params: {redirect: 'events/c1/e1'}}),
    '/events/c1/e1',
  ],
  [
    'ignores tabs that are not open',
    navigatorState(
      'tab',
      {name: 'TopicsStack', state: navigatorState('stack', {name: 'TopicsScreen'})},
      {name: 'x'},
    ),
    '/',
  ],
])('%s', (_, state, address) =>
  expect(pathOfState(state as Parameters<typeof pathOfState>[0], {communityId: 'c1'})).toBe(
    address,
  ),
)
