import {fireEvent, render, screen} from '@testing-library/react-native'
import {Platform} from 'react-native'
import {DateTimeField} from './DateTimeField.native'

const mockHandlers = new Set<unknown>()
jest.mock('@react-native-community/datetimepicker', () => ({
  __esModule: true,
  // On Android the library sets its open dialog back whenever it gets another function.
  default: function Picker({onChange}: {onChange: unknown}) {
    mockHandlers.add(onChange)
    return null
  },
}))

it('Android’s dialog keeps the day that somebody turns to while the form is drawn again', async () => {
  jest.replaceProperty(Platform, 'OS', 'android')
  const draw = () => (
    <DateTimeField
      label="Start"
      mode="date"
      onChange={() => undefined}
      value={{day: 1, hour: 9, minute: 0, month: 5, year: 2030}}
    />
  )
  const {rerender} = await render(draw())
  await fireEvent.press(screen.getByRole('button'))
  await rerender(draw())
  expect(mockHandlers.size).toBe(1)
})
