import {fireEvent, render, screen} from '@testing-library/react-native'
import {Platform} from 'react-native'
import {DateTimeField} from './DateTimeField.native'

const mockHandlers = new Set<unknown>()
jest.mock('@react-native-community/datetimepicker', () => ({
  __esModule: true,
  // On Android, the real picker resets its open dialog whenever `onChange` changes.
  default: function Picker({onChange}: {onChange: unknown}) {
    mockHandlers.add(onChange)
    return null
  },
}))

it('passes the same onChange on re-render, so that the open Android dialog isn’t reset', async () => {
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
