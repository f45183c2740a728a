import {createNavigationContainerRef, NavigationContainer} from '@react-navigation/native'
import {createNativeStackNavigator} from '@react-navigation/native-stack'
import {act, render} from '@testing-library/react-native'
import {useEffect} from 'react'
import {useCloseScreen} from '@/model/navigation/useCloseScreen'
import {partialNavigation, ZorviNavigationProvider} from '@/model/navigation/useZorviNavigation'
import {useSendingForm} from './useSendingForm'

const Stack = createNativeStackNavigator()
const navigationRef = createNavigationContainerRef<Record<'Form' | 'Other', undefined>>()
const leaveForm = jest.fn()
const form = {finish: async () => {}}

function NewRecordForm() {
  const {send} = useSendingForm()
  useEffect(() => {
    form.finish = () => send(async () => leaveForm)
  })
  return null
}

function RecordForm() {
  const closeScreen = useCloseScreen()
  useEffect(() => {
    form.finish = async () => closeScreen()
  })
  return null
}

it.each([
  ['a new record', NewRecordForm],
  ['changes', RecordForm],
])('a form that has sent %s behind another screen is left on return', async (_, Form) => {
  leaveForm.mockClear()
  await render(
    <ZorviNavigationProvider value={partialNavigation({goBack: leaveForm})}>
      <NavigationContainer ref={navigationRef}>
        <Stack.Navigator>
          <Stack.Screen component={Form} name="Form" />
          <Stack.Screen name="Other">{() => null}</Stack.Screen>
        </Stack.Navigator>
      </NavigationContainer>
    </ZorviNavigationProvider>,
  )
  await act(async () => navigationRef.navigate('Other'))
  await act(() => form.finish())
  expect(leaveForm).not.toHaveBeenCalled()
  await act(async () => navigationRef.goBack())
  expect(leaveForm).toHaveBeenCalledTimes(1)
})
