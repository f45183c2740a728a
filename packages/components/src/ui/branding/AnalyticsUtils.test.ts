import {AnalyticsUtils} from './AnalyticsUtils'

it.each([
  [
    'appends the parameters in a fixed order',
    'https://zorvi.example',
    {
      utmContentFirstSeen: 'group page',
      utmMediumFirstSeen: 'referral',
      utmSourceFirstSeen: 'zorvi',
    },
    'https://zorvi.example/?utm_content=group+page&utm_medium=referral&utm_source=zorvi',
  ],
  [
    'replaces an existing parameter in place',
    'https://zorvi.example/a?utm_source=old&b=1&utm_source=older',
    {utmSourceFirstSeen: 'new'},
    'https://zorvi.example/a?utm_source=new&b=1',
  ],
  ['omits empty values', 'https://zorvi.example/a', {email: ''}, 'https://zorvi.example/a'],
  ["doesn't change a path without a host", '/pricing', {email: 'mia@example.com'}, '/pricing'],
])('%s', (_, address, params, expected) => {
  expect(AnalyticsUtils.mergeTrackingParamsIntoUrl(address, params)).toBe(expected)
})
