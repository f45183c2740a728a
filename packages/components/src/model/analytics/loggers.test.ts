/*
 * Tests the loggers without the user interface: when events are queued, sent or dropped, which of
 * them the group's logger lets through, and what reaches the error reporter. The Mixpanel cases
 * use a recording client that connects late, while the Amplitude cases replace the client's
 * `logEvent` with a spy.
 */
import {AnalyticsEvent} from './AnalyticsEvent'
import {LoggingService} from './LoggingService'
import {AmplitudeLogger, CommunityAmplitudeLogger} from './services/AmplitudeLogger'
import {AppAmplitudeClient} from './services/AppAmplitudeClient'
import {DeferredClient} from './services/DeferredClient'
import {AnonymousMixpanelLogger} from './services/MixpanelLogger'
import type {MixpanelClient} from './services/serviceClients'

const mixpanel = () => {
  // All calls go into one list, because the order between `identify` and the events matters.
  const sent: unknown[][] = []
  const client: MixpanelClient = {
    flush: () => sent.push(['flush']),
    identify: id => sent.push(['identify', id]),
    register: properties => sent.push(['register', properties]),
    registerOnce: properties => sent.push(['registerOnce', properties]),
    track: (event, properties, loggedAt) => sent.push([event, properties, loggedAt]),
  }
  const late = new DeferredClient<MixpanelClient>()
  return {
    connect: () => late.connect(async () => client),
    logger: new AnonymousMixpanelLogger(late, 'alpha'),
    sent,
  }
}

// Events carry the time they were logged, so the tests control the clock, which starts at 1000.
beforeEach(() => jest.useFakeTimers({now: 1000}))
afterEach(() => jest.useRealTimers())

it('queues events until there is an identity and a client, and keeps their order and time', async () => {
  const {connect, logger, sent} = mixpanel()
  logger.logEvent(AnalyticsEvent.Login_AuthFormViewed, {step: 1})
  jest.setSystemTime(2000)
  logger.setCurrentScreen('Login')
  logger.setSuperProperties({otaUpdateVersion: 7})
  jest.setSystemTime(3000)
  logger.setLoggingKey('installation')
  logger.logEvent(AnalyticsEvent.SKIP, {otaUpdateVersion: 'own'})
  // The identity is known by now, but the client isn't connected yet.
  expect(sent).toEqual([])
  jest.setSystemTime(9000)
  await connect()
  // `otaUpdateVersion` is set after the first event was logged and still appears on it, so these
  // properties are added when queued events are released, not when they are logged.
  const always = {buildVariant: 'alpha', otaUpdateVersion: 7}
  // The times are those of logging, not 9000, when the client connects. In the last event the
  // event's own `otaUpdateVersion` wins over the shared 7.
  expect(sent).toEqual([
    ['identify', 'installation'],
    ['Login_AuthFormViewed', {...always, step: 1}, 1000],
    ['ScreenView', {...always, screenName: 'Login'}, 2000],
    ['Skip', {...always, otaUpdateVersion: 'own'}, 3000],
  ])
})

it('drops queued and new events while there is no identity', async () => {
  const {connect, logger, sent} = mixpanel()
  await connect()
  logger.logEvent(AnalyticsEvent.BACK)
  // Null drops the event queued so far and also those logged until the next key is set.
  logger.setLoggingKey(null)
  logger.logEvent(AnalyticsEvent.SKIP)
  logger.setUserProperties({locale: 'ja'})
  logger.setLoggingKey('installation')
  // Neither the events nor the user properties from before the key are sent later.
  expect(sent).toEqual([['identify', 'installation']])
})

it('accepts events without sending them if the client fails to load', async () => {
  const late = new DeferredClient<MixpanelClient>()
  const logger = new AnonymousMixpanelLogger(late, 'prod')
  logger.setLoggingKey('installation')
  // `connect` must not reject either, or this line would fail the test.
  await late.connect(() => Promise.reject(new Error('not in this build')))
  expect(() => logger.logEvent(AnalyticsEvent.BACK)).not.toThrow()
})

describe('the group’s logger', () => {
  const group = () => {
    const client = new AppAmplitudeClient('community', '')
    // The spy stops events at the client, so the test sees just what the logger passes on.
    const logEvent = jest.spyOn(client, 'logEvent').mockImplementation()
    const logger = new CommunityAmplitudeLogger(client, 'prod')
    logger.setLoggingKey('group')
    return {events: () => logEvent.mock.calls.map(([event]) => event), logger}
  }

  it('sends only the events on its list', () => {
    const {events, logger} = group()
    const service = new LoggingService({logger})
    // This is the only call here that may get through; the others cover further events, a screen
    // view, and errors of each level.
    service.logEvent(AnalyticsEvent.Chat_NewMessage)
    service.logEvent(AnalyticsEvent.CHAT_OPEN)
    service.logEvent(AnalyticsEvent.PublicEvent_JoinGroup)
    service.setCurrentScreen('Chat')
    service.logError(new Error('lost'), 'sending')
    service.logWarning(new Error('slow'), 'sending')
    service.logFatal(new Error('gone'))
    expect(events()).toEqual(['Chat_NewMessage'])
  })
})

it('reports errors to the error reporter, but not warnings', () => {
  const reporter = {logError: jest.fn(), logFatal: jest.fn()}
  const client = new AppAmplitudeClient('authenticated', '')
  const logEvent = jest.spyOn(client, 'logEvent').mockImplementation()
  const logger = new AmplitudeLogger(client, 'authenticated', 'prod')
  logger.setLoggingKey('user')
  const service = new LoggingService({logger}, reporter)
  const error = new TypeError('no id')
  // The details contain a `message` too, to show that the message argument replaces it.
  service.logError(error, 'saving', {code: 3, message: 'other'})
  service.logWarning(error, 'reading')
  // The reporter gets the error object itself, whereas the logged events contain it as text.
  expect(reporter.logError.mock.calls).toEqual([[error, {code: 3, message: 'saving'}]])
  expect(logEvent.mock.calls.map(([event, properties]) => [event, properties])).toEqual([
    ['App_Error', {buildVariant: 'prod', code: 3, error: 'TypeError: no id', message: 'saving'}],
    ['App_Warning', {buildVariant: 'prod', error: 'TypeError: no id', message: 'reading'}],
  ])
})
