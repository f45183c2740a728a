/*
 * Checks how build variants map to Statsig tiers and that the key is left out when `useKey` is
 * false.
 */
import {BuildVariant} from '@/config/buildVariants'
import {statsigSettings} from './StatsigClientSingleton'

it.each([
  ['production', BuildVariant.PRODUCTION],
  ['staging', BuildVariant.BETA],
  ['development', BuildVariant.ALPHA],
  ['development', BuildVariant.DEMO],
])('uses the %s tier for build variant %s', (tier, BUILD_VARIANT) => {
  // The key is passed in, so the result doesn't depend on the configured default.
  expect(statsigSettings(true, {BUILD_VARIANT}, 'key')).toMatchObject({
    environmentTier: tier,
    sdkKey: 'key',
  })
})

it('uses no key in end-to-end tests', () => {
  expect(statsigSettings(false, {BUILD_VARIANT: BuildVariant.E2E}, 'key').sdkKey).toBe('')
})
