import {BuildVariant} from '@/config/buildVariants'
import {statsigSettings} from './StatsigClientSingleton'

it.each([
  ['production', BuildVariant.PRODUCTION],
  ['staging', BuildVariant.BETA],
  ['development', BuildVariant.ALPHA],
  ['development', BuildVariant.DEMO],
])('%s is the tier of its variants', (tier, BUILD_VARIANT) => {
  expect(statsigSettings(true, {BUILD_VARIANT}, 'key')).toMatchObject({
    environmentTier: tier,
    sdkKey: 'key',
  })
})

it('end-to-end tests run without the key', () => {
  expect(statsigSettings(false, {BUILD_VARIANT: BuildVariant.E2E}, 'key').sdkKey).toBe('')
})
