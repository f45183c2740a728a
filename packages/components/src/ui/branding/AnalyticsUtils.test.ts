import {AnalyticsUtils} from './AnalyticsUtils'

it.each([
  [
    'adds the keys in their order',
    'https://zorvi.example',
    {
      utmContentFirstSeen: 'group page',
      utmMediumFirstSeen: 'referral',
      utmSourceFirstSeen: 'zorvi',
    },
    'https://zorvi.example/?utm_content=group+page&utm_medium=referral&utm_source=zorvi',
  ],
  [
    'replaces a key where it stands',
    'https://zorvi.example/a?utm_source=old&b=1&utm_source=older',
    {utmSourceFirstSeen: 'new'},
    'https://zorvi.example/a?utm_source=new&b=1',
  ],
  ['leaves out what is empty', 'https://zorvi.example/a', {email: ''}, 'https://zorvi.example/a'],
  ['leaves a bare path alone', '/pricing', {email: 'mia@example.com'}, '/pricing'],
])('%s', (_, address, params, expected) => {
  expect(AnalyticsUtils.mergeTrackingParamsIntoUrl(address, params)).toBe(expected)
})
