/*
 * Presses the back button once without and once with its own `onPress`, on a fake navigation and a
 * spied logger. Both runs expect the logged event and a delayed closing of the keyboard, and
 * exactly one of the two handlers to be called.
 */
import {fireEvent, render, screen} from '@testing-library/react-native'
import {Keyboard} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {LoggingContext} from '@/model/analytics/LoggingContext'
import {LoggingService} from '@/model/analytics/LoggingService'
import {partialNavigation, ZorviNavigationProvider} from '@/model/navigation/useZorviNavigation'
import {BackButton} from './BackButton'

afterEach(() => jest.useRealTimers())

it.each([
  ['goes back', false],
  ['calls `onPress` instead of going back', true],
])('%s, logs the press and closes the keyboard', async (_, hasOwnPress) => {
  // Must come before the press, so that the button's `setTimeout` lands on the fake clock and can
  // be moved by hand below.
  jest.useFakeTimers()
  const logging = new LoggingService()
  const logEvent = jest.spyOn(logging, 'logEvent').mockImplementation(() => undefined)
  const closeKeyboard = jest.spyOn(Keyboard, 'dismiss')
  const goBack = jest.fn()
  const onPress = jest.fn()
  const navigation = partialNavigation({goBack})
  await render(
    <LoggingContext value={logging}>
      <ZorviNavigationProvider value={navigation}>
        <BackButton onPress={hasOwnPress ? onPress : undefined} />
      </ZorviNavigationProvider>
    </LoggingContext>,
  )

  await fireEvent.press(screen.getByRole('button', {name: 'back'}))

  expect(logEvent).toHaveBeenCalledWith(AnalyticsEvent.BACK)
  expect(goBack).toHaveBeenCalledTimes(hasOwnPress ? 0 : 1)
  expect(onPress).toHaveBeenCalledTimes(hasOwnPress ? 1 : 0)
  // Right after the press the keyboard is still untouched; the full 100 ms have to pass first.
  expect(closeKeyboard).not.toHaveBeenCalled()
  jest.advanceTimersByTime(100)
  expect(closeKeyboard).toHaveBeenCalledTimes(1)
  closeKeyboard.mockRestore()
})
