import {act, fireEvent, render, screen} from '@testing-library/react-native'
import {ZorviBanner} from './ZorviBanner'

beforeEach(() => jest.useFakeTimers())
afterEach(() => jest.useRealTimers())

it('grows with its text, which needs several lines with a large font', async () => {
  await render(<ZorviBanner testID="row" text="Confirmed: Early bird" />)
  await fireEvent(screen.getByTestId('row'), 'layout', {nativeEvent: {layout: {height: 80}}})
  await act(() => jest.advanceTimersByTime(1000))
  expect(screen.root).toHaveStyle({height: 80})
})
