import {AccessibilityInfo, Animated} from 'react-native'
import {Motion, startMotionSetting} from './Motion'

beforeEach(() => jest.useFakeTimers())
afterEach(() => jest.useRealTimers())

it.each([
  ['what moves is there at once for whoever asked for less movement', true],
  ['it takes its time for everybody else', false],
])('%s', async (_, isReduced) => {
  jest.spyOn(AccessibilityInfo, 'isReduceMotionEnabled').mockResolvedValue(isReduced)
  startMotionSetting()
  await Promise.resolve()
  const place = new Animated.Value(0)
  const config = {toValue: 100, useNativeDriver: false}
  const hasArrived = () => JSON.stringify(place) === '100'

  Motion.timing(place, config).start()
  expect(hasArrived()).toBe(isReduced)
  place.setValue(0)
  Motion.spring(place, config).start()
  expect(hasArrived()).toBe(isReduced)
})
