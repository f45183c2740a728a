import {startTestBackEnd, until} from '@/model/data/testBackEnd'
import {AnalyticsEvent} from '../AnalyticsEvent'
import {
  AppLoggingService,
  connectAnalytics,
  ErrorLogger,
  MixpanelLogger,
} from '../AppLoggingService'

jest.mock('@/config/settings', () => {
  const settings = jest.requireActual('@/config/settings')
  return {...settings, BuildSettings: {...settings.BuildSettings, BUILD_VARIANT: 'alpha'}}
})

it('development builds send events to the local back end, in order and without secrets', async () => {
  const backEnd = await startTestBackEnd()
  const {sinks} = backEnd.world
  ErrorLogger.setUser('installation', true)
  AppLoggingService.logEvent(AnalyticsEvent.Login_AuthFormViewed)
  AppLoggingService.logError(new Error('no ?oobCode=ABC1'), 'signing in', {password: 'ABC1'})
  MixpanelLogger.setLoggingKey('installation')
  await connectAnalytics()
  await until(() => sinks.get('mixpanel')?.length === 2)
  await backEnd.stop()
  expect(sinks.get('mixpanel')).toMatchObject([
    {distinctId: 'installation', event: 'Login_AuthFormViewed'},
    {event: 'App_Error', properties: {message: 'signing in'}},
  ])
  expect(sinks.get('sentry')).toMatchObject([
    {level: 'error', tags: {message: 'signing in'}, user: {anon: true, id: 'installation'}},
  ])
  expect(JSON.stringify([...sinks])).not.toContain('ABC1')
})
