import {createNavigationContainerRef, NavigationContainer} from '@react-navigation/native'
import {createNativeStackNavigator} from '@react-navigation/native-stack'
import {act, render} from '@testing-library/react-native'
import {useEffect} from 'react'
import {useContinueWhenFocused} from './useLeadOn'

const Stack = createNativeStackNavigator()
const ways = createNavigationContainerRef<Record<'Code' | 'List' | 'Other', undefined>>()

const call = {answer: () => {}}
function Code({onAnswer}: {onAnswer: () => void}) {
  const leadOn = useContinueWhenFocused()
  useEffect(() => {
    call.answer = () => leadOn(onAnswer)
  })
  return null
}

it.each([
  ['stays', 'leads on at once', async () => {}, 1, 1],
  ['went back', 'leads nowhere', async () => ways.goBack(), 0, 0],
  ['went on', 'leads on once they are back', async () => ways.navigate('Other'), 0, 1],
])('for whoever %s, a late answer %s', async (_, _end, leave, atOnce, later) => {
  const goOn = jest.fn()
  await render(
    <NavigationContainer ref={ways}>
      <Stack.Navigator>
        <Stack.Screen name="List">{() => null}</Stack.Screen>
        <Stack.Screen name="Code">{() => <Code onAnswer={goOn} />}</Stack.Screen>
        <Stack.Screen name="Other">{() => null}</Stack.Screen>
      </Stack.Navigator>
    </NavigationContainer>,
  )
  await act(async () => ways.navigate('Code'))
  await act(leave)
  call.answer()
  expect(goOn).toHaveBeenCalledTimes(atOnce)
  await act(async () => ways.navigate('Code', undefined, {pop: true}))
  expect(goOn).toHaveBeenCalledTimes(later)
})
