import {AccessibilityInfo, Animated} from 'react-native'
import {Motion, startMotionSetting} from './Motion'

beforeEach(() => jest.useFakeTimers())
afterEach(() => jest.useRealTimers())

it.each([
  ['finishes immediately if the user prefers reduced motion', true],
  ['takes its normal time otherwise', false],
])('%s', async (_, isReduced) => {
  jest.spyOn(AccessibilityInfo, 'isReduceMotionEnabled').mockResolvedValue(isReduced)
  startMotionSetting()
  await Promise.resolve()
  const place = new Animated.Value(0)
  const config = {toValue: 100, useNativeDriver: false}
  const hasOpened = () => JSON.stringify(place) === '100'

  Motion.timing(place, config).start()
  expect(hasOpened()).toBe(isReduced)
  place.setValue(0)
  Motion.spring(place, config).start()
  expect(hasOpened()).toBe(isReduced)
})
