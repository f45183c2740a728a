import {render} from '@testing-library/react-native'
import {BackHandler, Platform} from 'react-native'
import {useHardwareBack} from '@/ui/overlays/useHardwareBack'
import {AndroidDrawerBehavior} from './AndroidDrawerBehavior'

const mockHome = {drawer: 'closed', isFocused: true}
const mockOpenDrawer = jest.fn()
jest.mock('@react-navigation/drawer', () => ({useDrawerStatus: () => mockHome.drawer}))
jest.mock('@react-navigation/native', () => ({useIsFocused: () => mockHome.isFocused}))
jest.mock('@/model/navigation/useZorviNavigation', () => ({
  useZorviNavigation: () => ({openDrawer: mockOpenDrawer}),
}))

const closeSearch = jest.fn()
function Home({isSearching}: {isSearching: boolean}) {
  useHardwareBack(isSearching, closeSearch)
  return <AndroidDrawerBehavior />
}

it("Android's back button closes a search, opens the drawer, and leaves an open drawer to its own handler", async () => {
  jest.replaceProperty(Platform, 'OS', 'android')
  const handlers: Parameters<typeof BackHandler.addEventListener>[1][] = []
  jest.spyOn(BackHandler, 'addEventListener').mockImplementation((_event, handler) => {
    handlers.push(handler)
    return {remove: () => handlers.splice(handlers.indexOf(handler), 1)}
  })
  const press = {} as Parameters<(typeof handlers)[number]>[0]
  const goBack = () => handlers.findLast(handler => handler(press)) !== undefined
  const {rerender} = await render(<Home isSearching={false} />)
  await rerender(<Home isSearching />)
  // The user visits another screen.
  mockHome.isFocused = false
  await rerender(<Home isSearching />)
  mockHome.isFocused = true
  await rerender(<Home isSearching />)
  goBack()
  expect([closeSearch, mockOpenDrawer].map(({mock}) => mock.calls.length)).toEqual([1, 0])

  await rerender(<Home isSearching={false} />)
  goBack()
  expect(mockOpenDrawer).toHaveBeenCalledTimes(1)
  mockHome.drawer = 'open'
  await rerender(<Home isSearching={false} />)
  expect(goBack()).toBe(false)
})
