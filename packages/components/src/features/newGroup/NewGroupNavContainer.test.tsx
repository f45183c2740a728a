import {NavigationContainer} from '@react-navigation/native'
import {createNativeStackNavigator} from '@react-navigation/native-stack'
import {act, fireEvent, render, screen} from '@testing-library/react-native'
import {useContext, useState} from 'react'
import {PaperProvider} from 'react-native-paper'
import {GandroContainer} from '@/ui/flow/GandroContainer'
import {GandroContext} from '@/ui/flow/GandroContext'
import {GandroStep} from '@/ui/flow/GandroStep'
import {NewGroupFlowSteps} from './NewGroupFlowSteps'
import {NewGroupNavContainer} from './NewGroupNavContainer'

const Stack = createNativeStackNavigator()

function Profile() {
  const {onNext} = useContext(GandroContext)
  return (
    <NewGroupNavContainer onNext={() => void onNext()} screen={NewGroupFlowSteps.EDIT_PROFILE}>
      {null}
    </NewGroupNavContainer>
  )
}

/** A step whose save never finishes. */
function Name() {
  const [isBusy, setIsBusy] = useState(false)
  return (
    <NewGroupNavContainer
      busy={isBusy}
      onNext={() => setIsBusy(true)}
      screen={NewGroupFlowSteps.GROUP_NAME}
      testIdNext="save"
    >
      {null}
    </NewGroupNavContainer>
  )
}

it('lets the user leave a step whose save doesn’t finish', async () => {
  jest.useFakeTimers()
  const wait = (time: number) => act(async () => jest.advanceTimersByTimeAsync(time))
  /** A step's buttons ignore presses for a moment after it appears. */
  const settle = async () => {
    await wait(500)
    await wait(500)
  }
  await render(
    <PaperProvider>
      <NavigationContainer>
        <Stack.Navigator screenOptions={{headerShown: false}}>
          <Stack.Screen name="Flow">
            {() => (
              <GandroContainer context="newGroupFlow">
                <GandroStep component={Profile} screenName={NewGroupFlowSteps.EDIT_PROFILE} />
                <GandroStep component={Name} screenName={NewGroupFlowSteps.GROUP_NAME} />
              </GandroContainer>
            )}
          </Stack.Screen>
        </Stack.Navigator>
      </NavigationContainer>
    </PaperProvider>,
  )
  await settle()
  await fireEvent.press(screen.getByText('Next'))
  await settle()
  await fireEvent.press(screen.getByTestId('save'))
  await fireEvent.press(screen.getAllByLabelText('back').at(-1)!)
  await wait(1000)
  expect(screen.queryByText('Leave')).toBeNull()
  expect(screen.getByTestId('save')).toBeOnTheScreen()
  await wait(2500)
  await fireEvent.press(screen.getByText('Leave'))
  await wait(1000)
  expect(screen.queryByTestId('save')).toBeNull()
  jest.useRealTimers()
})
