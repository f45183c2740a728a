import {act, render, screen} from '@testing-library/react-native'
import {useState} from 'react'
import {Text} from 'react-native'
import {SafeAreaProvider} from 'react-native-safe-area-context'
import {ZorviContextualMenu} from '../menus/ZorviContextualMenu'
import {OverlayHost} from './OverlayHost.native'

// Jest would otherwise load two copies of React Native Paper.
jest.mock('react-native-paper/lib/module/components/Portal/PortalHost', () =>
  jest.requireActual('react-native-paper/lib/commonjs/components/Portal/PortalHost'),
)

const metrics = {
  frame: {height: 844, width: 390, x: 0, y: 0},
  insets: {bottom: 0, left: 0, right: 0, top: 0},
}

beforeEach(() => jest.useFakeTimers())
afterEach(() => jest.useRealTimers())

it('hides the screen from screen readers while a sheet is open', async () => {
  let setIsOpen = (_isOpen: boolean) => {}
  function Screen() {
    const [isOpen, set] = useState(true)
    setIsOpen = set
    return (
      <>
        <Text>Screen</Text>
        <ZorviContextualMenu visible={isOpen}>
          <Text>Sheet</Text>
        </ZorviContextualMenu>
      </>
    )
  }
  await render(
    <SafeAreaProvider initialMetrics={metrics}>
      <OverlayHost>
        <Screen />
      </OverlayHost>
    </SafeAreaProvider>,
  )
  screen.getByText('Sheet')
  expect(screen.queryByText('Screen')).toBeNull()
  await act(async () => setIsOpen(false))
  screen.getByText('Screen')
})
