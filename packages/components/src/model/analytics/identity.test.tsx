/*
 * Tests that events and user properties reach the right service under the right identity while
 * users sign in, sign out and switch. `start` renders a small app with the real loggers and fake
 * clients, `show` renders it with other inputs, and `connect` makes the clients available at a
 * moment the test chooses. Everything the fake clients receive ends up in `mockSent`, in order,
 * with the identity it was sent for.
 */
import {act, render} from '@testing-library/react-native'
import {useEffect} from 'react'
import {AnalyticsEvent} from './AnalyticsEvent'
import type {EventProperties} from './eventProperties'
import {LoggingService} from './LoggingService'
import {AmplitudeLogger, CommunityAmplitudeLogger} from './services/AmplitudeLogger'
import {AppAmplitudeClient} from './services/AppAmplitudeClient'
import {DeferredClient} from './services/DeferredClient'
import {AnonymousMixpanelLogger} from './services/MixpanelLogger'
import type {MixpanelClient} from './services/serviceClients'
import type {LoggingInputs} from './useLoggingInputs'
import {useSharedLoggingProviders} from './useSharedLoggingProviders'

type Sent = {by: string; event?: string; properties?: EventProperties; stream: string}

/**
 * Jest moves `jest.mock` calls above the imports and only lets their factories use outside
 * variables whose names start with `mock`.
 */
let mockSent: Sent[] = []

// Only the opening of Amplitude clients is replaced, so the loggers and the queues of the app's
// own clients run as they are.
jest.mock('./services/amplitudeClient', () => ({
  openAmplitude: async (stream: string) => ({
    // Entries without an `event` are user properties; `getUserProperties` relies on this.
    identify: (
      properties: {set: EventProperties; setOnce: EventProperties},
      {userId}: {userId: string},
    ) =>
      mockSent.push({by: userId, properties: {...properties.setOnce, ...properties.set}, stream}),
    logEvent: (event: string, properties: EventProperties, {userId}: {userId: string}) =>
      mockSent.push({by: userId, event, properties, stream}),
    setUserId: () => undefined,
  }),
}))

const nobody: LoggingInputs = {
  authStateIsStable: true,
  communityId: '',
  communityIds: undefined,
  communityName: '',
  communityNames: [],
  contactsEnabled: false,
  experiments: undefined,
  fullName: '',
  hasAboutMe: false,
  hasInterests: false,
  hasProfilePhoto: false,
  isAdmin: false,
  isAmbassador: false,
  locale: 'en',
  memberOrder: null,
  notificationPermissions: '',
  phoneNumberVerified: false,
  trackingParams: {},
  userId: '',
}

/**
 * Her group, experiment, admin role and member number are values that must not turn up in data
 * sent for another user.
 */
const anna: LoggingInputs = {
  ...nobody,
  communityId: 'annas-group',
  communityIds: ['annas-group'],
  communityName: 'Annas group',
  communityNames: ['Annas group'],
  experiments: {annasExperiment: 'on'},
  fullName: 'Anna',
  isAdmin: true,
  memberOrder: 41,
  userId: 'anna',
}

const ben: LoggingInputs = {...nobody, fullName: 'Ben', userId: 'ben'}

const start = async () => {
  // Mixpanel calls carry no user id, so the fake remembers the last identified one and labels each
  // entry with it.
  let distinctId = ''
  const mixpanel = new DeferredClient<MixpanelClient>()
  const record = (event: string | undefined, properties: EventProperties) =>
    mockSent.push({by: distinctId, event, properties, stream: 'mixpanel'})
  const authClient = new AppAmplitudeClient('authenticated', '')
  const communityClient = new AppAmplitudeClient('community', '')
  // Records each call to the error logger, so that tests can also see repeated calls.
  const errorUsers: unknown[] = []
  const loggers = {
    authenticatedLogger: new AmplitudeLogger(authClient, 'authenticated', 'alpha'),
    communityLogger: new CommunityAmplitudeLogger(communityClient, 'alpha'),
    errorLogger: {setUser: (id?: string, anon?: boolean) => errorUsers.push([id, anon])},
    mixpanelLogger: new AnonymousMixpanelLogger(mixpanel, 'alpha'),
  }
  const service = new LoggingService({
    authenticated: loggers.authenticatedLogger,
    community: loggers.communityLogger,
    mixpanel: loggers.mixpanelLogger,
  })

  function LoggerSetup({anonId, inputs}: {anonId: string; inputs: LoggingInputs}) {
    useSharedLoggingProviders({...loggers, anonId, inputs})
    return null
  }
  function Screen({userId}: {userId: string}) {
    // This logs on the first render and then only when the user changes. The id in `seenBy`
    // reveals whether an event from one user is sent for another.
    useEffect(() => service.logEvent(AnalyticsEvent.Flow_Next, {seenBy: userId}), [userId])
    return null
  }
  // `LoggerSetup` comes before `Screen`, so its effects run first and the identity is set up
  // before the screen logs.
  const app = (inputs: LoggingInputs, anonId: string) => (
    <>
      <LoggerSetup anonId={anonId} inputs={inputs} />
      <Screen userId={inputs.userId} />
    </>
  )
  // The app starts while the sign-in state is still unknown, and the screen already logs its first
  // event.
  const {rerender} = await render(app({...nobody, authStateIsStable: false}, ''))
  return {
    // Tests call this before or after the inputs change, to cover clients that are ready early as
    // well as late ones.
    connect: () =>
      act(async () => {
        await authClient.connect()
        await communityClient.connect()
        await mixpanel.connect(async () => ({
          flush: () => undefined,
          identify: id => {
            distinctId = id
          },
          register: properties => record(undefined, properties),
          registerOnce: properties => record(undefined, properties),
          track: record,
        }))
      }),
    errorUsers,
    service,
    show: (inputs: LoggingInputs, anonId = 'installation') => rerender(app(inputs, anonId)),
  }
}

const events = () =>
  mockSent.flatMap(({by, event, stream}) => (event ? [`${stream} ${by} ${event}`] : []))
/**
 * Later entries overwrite earlier ones, so the result is the state after all updates for this
 * identity.
 */
const getUserProperties = (by: string) =>
  Object.assign(
    {},
    ...mockSent.filter(sent => sent.by === by && !sent.event).map(sent => sent.properties),
  )

beforeEach(() => {
  mockSent = []
})

it('when signed out, sends queued events once the installation id is known', async () => {
  const {connect, errorUsers, service, show} = await start()
  await connect()
  service.logEvent(AnalyticsEvent.INTRO_LOGIN)
  const visitor = {...nobody, trackingParams: {utmSourceFirstSeen: 'poster'}}
  await show(visitor, '')
  // The clients are connected, but without an installation id nothing may be sent.
  expect([mockSent, errorUsers]).toEqual([[], []])
  await show(visitor)
  // The screen logged during `start`, before the login event, and the queue keeps that order. The
  // user id hasn't changed since, so the screen doesn't log again.
  expect(events()).toEqual(['mixpanel installation Flow_Next', 'mixpanel installation Intro_Login'])
  expect(getUserProperties('installation')).toEqual({firstSeenSource: 'poster', locale: 'en'})
  expect(errorUsers).toEqual([['installation', true]])
})

it('when signed in, sends queued events and user properties for the user, even if the id is late', async () => {
  const {connect, errorUsers, show} = await start()
  await show({...anna, trackingParams: {utmTermFirstSeen: 'choir'}}, '')
  await show({...anna, trackingParams: {utmTermFirstSeen: 'choir'}})
  await connect()
  // One event is from the first render, before the sign-in was known, and the other from Anna's
  // sign-in. The late installation id adds none.
  expect(events().filter(event => !event.startsWith('community'))).toEqual([
    'authenticated anna Flow_Next',
    'authenticated anna Flow_Next',
  ])
  expect(getUserProperties('anna')).toMatchObject({
    annasExperiment: 'on',
    communityIds: ['annas-group'],
    firstSeenTerm: 'choir',
    fullName: 'Anna',
  })
  // The second render changes only the installation id, so the user is reported once.
  expect(errorUsers).toEqual([['anna', false]])
})

// The first case passes through an unstable state and then a signed-out one; the second goes from
// Anna straight to Ben.
it.each([
  ['after a sign-out', [{...anna, authStateIsStable: false, communityIds: undefined}, nobody]],
  ['without a sign-out between', []],
])(
  'sends no data of the first user with events of the second, who signs in %s',
  async (_, between) => {
    const {connect, errorUsers, service, show} = await start()
    await show(anna)
    for (const inputs of between) await show(inputs)
    // Nothing can have been sent yet, so this count shows that the clients really were late.
    const before = events().length
    await show(ben)
    service.logEvent(AnalyticsEvent.Chat_NewMessage)
    // The clients connect last: queued calls must still be sent for the right user.
    await connect()
    expect(before).toBe(0)
    // An entry counts as Ben's by its identity or by a `userId` property, so a mismatch between
    // the two doesn't hide it.
    const bens = mockSent.filter(({by, properties}) => by === 'ben' || properties?.userId === 'ben')
    expect(bens.map(({event}) => event)).toEqual(
      expect.arrayContaining(['Flow_Next', 'Chat_NewMessage']),
    )
    // 41 is Anna's member number, which would show a leak even without her name.
    expect(JSON.stringify(bens)).not.toMatch(/anna|41|"isAdmin":true/i)
    const annas = mockSent.filter(({by}) => by === 'anna')
    // What was queued for Anna must still be sent for her after Ben has signed in.
    expect(annas.length).toBeGreaterThan(0)
    expect(JSON.stringify(annas)).not.toMatch(/ben/i)
    expect(errorUsers.at(-1)).toEqual(['ben', false])
  },
)

it('sends group events for the open group', async () => {
  const {connect, service, show} = await start()
  await connect()
  await show(anna)
  // Only the open group changes while the user stays the same.
  await show({...anna, communityId: 'other', communityName: 'Other'})
  service.logEvent(AnalyticsEvent.Chat_NewMessage)
  await show(anna)
  service.logEvent(AnalyticsEvent.Chat_NewMessage)
  const groups = events().filter(
    event => event.endsWith('Chat_NewMessage') && event.startsWith('community'),
  )
  // Each event goes to the group that was open when it was logged, including after a return to the
  // first group.
  expect(groups).toEqual([
    'community other Chat_NewMessage',
    'community annas-group Chat_NewMessage',
  ])
})
