import {fireEvent, render, screen} from '@testing-library/react-native'
import {PaperProvider} from 'react-native-paper'
import {SafeAreaProvider} from 'react-native-safe-area-context'
import {ZorviListMenu, type ZorviListMenuProps} from './ZorviListMenu'

const metrics = {
  frame: {height: 800, width: 400, x: 0, y: 0},
  insets: {bottom: 0, left: 0, right: 0, top: 0},
}

beforeEach(() => jest.useFakeTimers())
afterEach(() => jest.useRealTimers())

const showMenu = (menu: Partial<ZorviListMenuProps>) =>
  render(
    <SafeAreaProvider initialMetrics={metrics}>
      <PaperProvider>
        <ZorviListMenu items={[]} onDismiss={() => undefined} visible {...menu} />
      </PaperProvider>
    </SafeAreaProvider>,
  )

it.each(['text', 'button'] as const)('a %s menu closes, then runs the action', async mode => {
  const calls: string[] = []
  await showMenu({
    items: [
      {label: 'Edit', onPress: () => calls.push('edit')},
      {disabled: true, label: 'Report', onPress: () => calls.push('report')},
    ],
    mode,
    onDismiss: () => calls.push('close'),
  })
  await fireEvent.press(screen.getByText('Report'))
  await fireEvent.press(screen.getByText('Edit'))
  expect(calls).toEqual(['close', 'edit'])
})

it('omits items that are hidden, empty or without a label', async () => {
  await showMenu({
    description: 'Only a title brings me along',
    items: [null, {hidden: true, label: 'Secret'}, {testID: 'nameless'}, {label: 'Edit'}],
  })
  expect(screen.getByText('Edit')).toBeOnTheScreen()
  expect(screen.queryByText('Secret')).toBeNull()
  expect(screen.queryByTestId('nameless')).toBeNull()
  expect(screen.queryByText('Only a title brings me along')).toBeNull()
})
