import {act, fireEvent, render, screen} from '@testing-library/react-native'
import {useState} from 'react'
import {ZorviFilterInput} from './ZorviFilterInput'

beforeEach(() => jest.useFakeTimers())
afterEach(() => jest.useRealTimers())

const log: string[] = []

function Filter() {
  const [value, setValue] = useState('')
  return (
    <ZorviFilterInput
      label="Search by name"
      onActivated={() => log.push('activated')}
      onBlur={() => log.push('blur')}
      onChangeText={setValue}
      onDeactivated={() => log.push('deactivated')}
      testID="filter"
      value={value}
    />
  )
}

it('stays expanded while it has focus or text, and reports when it collapses', async () => {
  await render(<Filter />)
  expect(log.splice(0)).toEqual(['blur', 'deactivated'])
  const input = screen.getByTestId('filter-input', {includeHiddenElements: true})

  await fireEvent(input, 'focus')
  await fireEvent.changeText(input, 'Mia')
  await fireEvent(input, 'blur')
  expect(log.splice(0)).toEqual(['activated'])
  expect(screen.queryByText('Search by name')).toBeNull()

  await fireEvent.press(screen.getByRole('button', {name: /close/i}))
  await act(async () => jest.advanceTimersByTime(50))
  expect(log.splice(0)).toEqual(['blur', 'deactivated'])
  expect(screen.getByText('Search by name')).toBeOnTheScreen()
})
