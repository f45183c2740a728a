import {createNavigationContainerRef, NavigationContainer} from '@react-navigation/native'
import {createNativeStackNavigator} from '@react-navigation/native-stack'
import {act, fireEvent, render, renderHook, screen} from '@testing-library/react-native'
import {PaperProvider} from 'react-native-paper'
import {LeaveGuard} from './LeaveGuard'
import {useHasUnsavedForm} from './unsavedForms'

const Stack = createNativeStackNavigator()
const ways = createNavigationContainerRef<Record<'Editor' | 'List', undefined>>()

it('asks before unsaved changes are left, and only then', async () => {
  const unsaved = await renderHook(useHasUnsavedForm)
  const onStay = jest.fn()
  const open = (isArmed: boolean) => (
    <PaperProvider>
      <NavigationContainer ref={ways}>
        <Stack.Navigator>
          <Stack.Screen name="List">{() => null}</Stack.Screen>
          <Stack.Screen name="Editor">
            {() => <LeaveGuard isArmed={isArmed} onStay={onStay} />}
          </Stack.Screen>
        </Stack.Navigator>
      </NavigationContainer>
    </PaperProvider>
  )
  await render(open(true))
  await act(async () => ways.navigate('Editor'))
  expect(unsaved.result.current).toBe(true)

  await act(async () => ways.goBack())
  await fireEvent.press(screen.getByText("Don't leave"))
  expect(ways.getCurrentRoute()?.name).toBe('Editor')

  await act(async () => ways.goBack())
  await fireEvent.press(screen.getByText('Discard'))
  expect(ways.getCurrentRoute()?.name).toBe('List')
  expect(unsaved.result.current).toBe(false)
  expect(onStay).toHaveBeenCalledTimes(1)
})
