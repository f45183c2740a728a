import {fireEvent, render, screen} from '@testing-library/react-native'
import type * as ReactNative from 'react-native'
import {TickBox} from '@/ui/choices/TickBox'
import {ZorviSelectionCard} from './ZorviSelectionCard'

jest.mock('@/ui/choices/TickBox', () => ({TickBox: jest.fn()}))

it('counts a double tap once on the card, but twice on its checkbox', async () => {
  const {Text} = jest.requireActual<typeof ReactNative>('react-native')
  jest.mocked(TickBox).mockImplementation(() => <Text>box</Text>)
  const toggle = jest.fn()
  await render(<ZorviSelectionCard checked onPress={toggle} title="Routes" />)
  const press = async (element: ReturnType<typeof screen.getByText>) => {
    toggle.mockClear()
    await fireEvent.press(element)
    await fireEvent.press(element)
    return toggle.mock.calls.length
  }
  expect(await press(screen.getByRole('checkbox'))).toBe(1)
  expect(await press(screen.getByText('box', {includeHiddenElements: true}))).toBe(2)
})
