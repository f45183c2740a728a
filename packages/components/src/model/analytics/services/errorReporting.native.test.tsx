import {addBreadcrumb} from '@sentry/core'
import {fireEvent, render, screen} from '@testing-library/react-native'
import {Text} from 'react-native'
import {safeWrapSentry} from './errorReporting.native'

jest.mock('@/config/ZorviConfig', () => ({GetZorviConfig: () => ({SENTRY_DSN: 'any'})}))
jest.mock('@sentry/core', () => {
  // Importing Sentry starts a timer that would keep Jest from exiting.
  jest.useFakeTimers()
  return {...jest.requireActual<object>('@sentry/core'), addBreadcrumb: jest.fn()}
})

it('keeps the text that the user touches out of error reports', async () => {
  // Sentry expects its initialization, which needs native code.
  jest.spyOn(console, 'warn').mockReturnValue()
  const App = safeWrapSentry(() => <Text>See you at eight</Text>)
  await render(<App />)
  const touched = {memoizedProps: {accessibilityLabel: 'See you at eight'}}
  await fireEvent(screen.container.queryAll(() => true)[0], 'touchStart', {_targetInst: touched})
  expect(addBreadcrumb).not.toHaveBeenCalled()
})
