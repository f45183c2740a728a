import {createNavigationContainerRef, NavigationContainer} from '@react-navigation/native'
import {createNativeStackNavigator} from '@react-navigation/native-stack'
import {
  act,
  fireEvent,
  render,
  renderHook,
  screen,
  waitFor,
  within,
} from '@testing-library/react-native'
import type {ComponentProps, ReactNode} from 'react'
import {PaperProvider} from 'react-native-paper'
import {navigateWith} from '@/model/navigation/navigateWith'
import {NativeModal} from '@/ui/overlays/NativeModal'
import {SnackbarProvider} from '@/ui/overlays/snackbar/SnackbarProvider'
import {LeaveGuard} from './LeaveGuard'
import {useHasUnsavedForm} from './unsavedForms'

// Jest would otherwise load two copies of React Native Paper.
jest.mock('react-native-paper/lib/module/components/Portal/PortalHost', () =>
  jest.requireActual('react-native-paper/lib/commonjs/components/Portal/PortalHost'),
)

const Stack = createNativeStackNavigator()
const navigationRef = createNavigationContainerRef<Record<'Chat' | 'Editor' | 'List', undefined>>()

type Guard = ComponentProps<typeof LeaveGuard>

const openEditor = async (guard: Guard, modal?: ReactNode) => {
  const app = (props: Guard) => (
    <PaperProvider>
      <NavigationContainer ref={navigationRef}>
        <Stack.Navigator initialRouteName="List">
          <Stack.Screen name="Chat">{() => null}</Stack.Screen>
          <Stack.Screen name="List">{() => null}</Stack.Screen>
          <Stack.Screen name="Editor">
            {() => (
              <>
                {modal}
                <LeaveGuard {...props} />
              </>
            )}
          </Stack.Screen>
        </Stack.Navigator>
      </NavigationContainer>
    </PaperProvider>
  )
  const {rerender} = await render(app(guard))
  await act(async () => navigationRef.navigate('Editor'))
  return (next: Guard) => rerender(app(next))
}
const currentScreen = () => navigationRef.getCurrentRoute()?.name

it('asks before the user leaves unsaved changes, and not otherwise', async () => {
  const unsaved = await renderHook(useHasUnsavedForm)
  const openGroup = jest.fn()
  const tryToLeave = () => act(async () => navigateWith(openGroup, navigationRef.goBack))
  const onAsk = jest.fn()
  await openEditor({hasUnsavedChanges: true, isSaving: false, onAsk})
  expect(unsaved.result.current).toBe(true)

  await tryToLeave()
  expect(onAsk).toHaveBeenCalledTimes(1)
  await fireEvent.press(screen.getByText("Don't leave"))
  expect(currentScreen()).toBe('Editor')
  expect(openGroup).not.toHaveBeenCalled()

  await tryToLeave()
  await fireEvent.press(screen.getByText('Discard'))
  expect(currentScreen()).toBe('List')
  expect(openGroup).toHaveBeenCalledTimes(1)
  expect(unsaved.result.current).toBe(false)
})

it('asks above a modal that covers the form', async () => {
  const modal = (
    <SnackbarProvider>
      <NativeModal visible />
    </SnackbarProvider>
  )
  await openEditor({hasUnsavedChanges: true, isSaving: false}, modal)
  await act(async () => navigationRef.navigate('List', undefined, {pop: true}))
  const [openModal] = screen.container.queryAll(({type}) => type === 'Modal')
  await waitFor(() => expect(within(openModal).getByText('Discard')).toBeOnTheScreen())
})

it('asks once if a modal contains another unsaved form', async () => {
  const guard = {hasUnsavedChanges: true, isSaving: false}
  await openEditor(guard, <LeaveGuard {...guard} />)
  await act(async () => navigationRef.goBack())
  await fireEvent.press(screen.getByText('Discard'))
  expect(currentScreen()).toBe('List')
})

it('closes the question when a link opens another screen', async () => {
  await openEditor({hasUnsavedChanges: true, isSaving: false})
  await act(async () => navigationRef.goBack())
  expect(screen.getByText('Discard')).toBeOnTheScreen()
  await act(async () => navigationRef.navigate('Chat'))
  const findQuestion = () => screen.queryByText('Discard', {includeHiddenElements: true})
  await waitFor(() => expect(findQuestion()).toBeNull())
  await act(async () => navigationRef.goBack())
  expect(currentScreen()).toBe('Editor')
})

describe('during a save', () => {
  beforeEach(() => jest.useFakeTimers())
  afterEach(() => jest.useRealTimers())

  it.each([
    ['leaves after it has succeeded', {hasUnsavedChanges: false}, 'List'],
    ['stays if it fails', {hasUnsavedChanges: true}, 'Editor'],
    ['stays if it fails without a form', {hasSaveFailed: true, hasUnsavedChanges: false}, 'Editor'],
  ])("doesn't ask, and %s", async (_, result, end) => {
    const change = await openEditor({hasUnsavedChanges: true, isSaving: true})
    await act(async () => navigationRef.goBack())
    expect(currentScreen()).toBe('Editor')
    expect(screen.queryByText('Discard')).toBeNull()
    await change({...result, isSaving: false})
    expect(currentScreen()).toBe(end)
    expect(screen.queryByText('Discard')).toBeNull()
  })

  it('offers to leave if saving takes long', async () => {
    await openEditor({hasUnsavedChanges: true, isSaving: true})
    await act(async () => navigationRef.goBack())
    expect(screen.queryByText('Still working')).toBeNull()
    await act(async () => jest.advanceTimersByTime(4000))
    await fireEvent.press(screen.getByText('Leave'))
    expect(currentScreen()).toBe('List')
  })
})
