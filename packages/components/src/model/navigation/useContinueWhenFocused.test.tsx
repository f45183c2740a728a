import {createNavigationContainerRef, NavigationContainer} from '@react-navigation/native'
import {createNativeStackNavigator} from '@react-navigation/native-stack'
import {act, render} from '@testing-library/react-native'
import {useEffect} from 'react'
import {useContinueWhenFocused} from './useContinueWhenFocused'

const Stack = createNativeStackNavigator()
const navigationRef = createNavigationContainerRef<Record<'Code' | 'List' | 'Other', undefined>>()

const call = {answer: () => {}}
function Code({onAnswer}: {onAnswer: () => void}) {
  const continueWhenFocused = useContinueWhenFocused()
  useEffect(() => {
    call.answer = () => continueWhenFocused(onAnswer)
  })
  return null
}

it.each([
  ['stays', 'continues at once', async () => {}, 1, 1],
  ['went back', 'never continues', async () => navigationRef.goBack(), 0, 0],
  [
    'opened another screen',
    'continues when they return',
    async () => navigationRef.navigate('Other'),
    0,
    1,
  ],
])('if the user %s, a late response %s', async (_, _end, leave, atOnce, later) => {
  const onFocused = jest.fn()
  await render(
    <NavigationContainer ref={navigationRef}>
      <Stack.Navigator>
        <Stack.Screen name="List">{() => null}</Stack.Screen>
        <Stack.Screen name="Code">{() => <Code onAnswer={onFocused} />}</Stack.Screen>
        <Stack.Screen name="Other">{() => null}</Stack.Screen>
      </Stack.Navigator>
    </NavigationContainer>,
  )
  await act(async () => navigationRef.navigate('Code'))
  await act(leave)
  call.answer()
  expect(onFocused).toHaveBeenCalledTimes(atOnce)
  await act(async () => navigationRef.navigate('Code', undefined, {pop: true}))
  expect(onFocused).toHaveBeenCalledTimes(later)
})
