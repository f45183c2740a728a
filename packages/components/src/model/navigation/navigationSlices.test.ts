import {AppColdStart} from '@/model/store/appActions'
import {AppNavigationReducer} from './appNavigationSlice'
import {resolveDefaultMedium, resolveDefaultSource} from './links/trackingParams'
import {
  NavigationActions,
  SetAppHasRunBefore,
  SetLastDeepLink,
  SetNextRestartDeepLink,
} from './navigationActions'
import {NavigationReducer} from './navigationSlice'

const start = {type: 'start'}

const trackingAfter = (...locations: {location: string; referer?: string}[]) =>
  locations.reduce(
    (state, payload) => NavigationReducer(state, NavigationActions.LocationChanged(payload)),
    NavigationReducer(undefined, start),
  ).trackingParams

it('stores the first and the last campaign of opened links', () => {
  const tracking = trackingAfter(
    {location: 'zorvi:///g/c1?utm_source=flyer&demo_session_id=1'},
    {location: 'zorvi:///g/c1'},
    {location: 'no link'},
    {location: 'zorvi:///g/c1?utm_source=mail&demo_session_id=2'},
  )
  expect(tracking).toEqual({
    demoSessionId: '2',
    utmSourceFirstSeen: 'flyer',
    utmSourceLastSeen: 'mail',
  })
})

it('derives the source from the referrer if there is one', () => {
  expect(
    trackingAfter({location: 'zorvi:///g', referer: 'https://www.google.com/x'}),
  ).toMatchObject({utmMediumFirstSeen: 'search', utmSourceFirstSeen: 'google'})
})

it.each([
  ['', 'direct', 'none'],
  ['https://m.facebook.com/', 'facebook', 'social'],
  ['https://search.yahoo.com/', 'yahoo', 'referral'],
  ['https://news.example/', 'news.example', 'referral'],
  ['nonsense', '', ''],
])(
  'derives from the referrer "%s" the source "%s" and the medium "%s"',
  (referer, source, medium) => {
    expect(resolveDefaultSource(referer)).toBe(source)
    expect(resolveDefaultMedium(source)).toBe(medium)
  },
)

it.each([
  ['zorvi:///events/c1/e1', 'zorvi:///events/c1/e1'],
  ['zorvi:///signout', ''],
  ['zorvi://signout', ''],
  ['https://app.zorvi.example/signin?secret=abc', ''],
  ['https://app.zorvi.example/login?email=ann%40zorvi.example', ''],
  ['https://link.zorvi.example/?link=https%3A%2F%2Fx.example%2F%3FoobCode%3Dabc', ''],
])('stores %s as "%s"', (link, stored) => {
  const state = [SetLastDeepLink(link), SetNextRestartDeepLink(link)].reduce(
    AppNavigationReducer,
    AppNavigationReducer(undefined, start),
  )
  expect(state).toMatchObject({lastDeepLink: stored, nextRestartDeepLink: stored})
})

it('clears the last link on a cold start, but keeps the link to open after an update', () => {
  const state = [
    SetAppHasRunBefore(),
    SetLastDeepLink('zorvi:///g/c1'),
    SetNextRestartDeepLink('zorvi:///g/c2'),
    AppColdStart(),
  ].reduce(AppNavigationReducer, AppNavigationReducer(undefined, start))
  expect(state).toMatchObject({
    appHasRunBefore: true,
    lastDeepLink: '',
    nextRestartDeepLink: 'zorvi:///g/c2',
  })
})
