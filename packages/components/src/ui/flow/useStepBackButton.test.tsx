import {act, fireEvent, render, screen} from '@testing-library/react-native'
import {useContext} from 'react'
import {BackHandler, Platform, Text} from 'react-native'
import {useHardwareBack} from '@/ui/overlays/useHardwareBack'
import {GandroContainer} from './GandroContainer'
import {GandroContext} from './GandroContext'
import {GandroStep, type GandroStepComponentProps} from './GandroStep'
import {useStepBackButton} from './useStepBackButton'

function Step({screenName, visible}: GandroStepComponentProps) {
  const {onNext} = useContext(GandroContext)
  useStepBackButton(screenName, {
    backDisabled: screenName === 'thanks',
    locked: screenName === 'saving',
  })
  return visible ? <Text onPress={() => void onNext()}>{screenName}</Text> : null
}

const closeWindow = jest.fn()
function Window() {
  useHardwareBack(true, closeWindow)
  return (
    <GandroContainer context="registration">
      {['guests', 'question', 'saving', 'thanks'].map(name => (
        <GandroStep component={Step} key={name} screenName={name} />
      ))}
    </GandroContainer>
  )
}

it("Android's back button works like the arrow in the top bar, and closes the window if there is no arrow", async () => {
  jest.useFakeTimers()
  jest.replaceProperty(Platform, 'OS', 'android')
  const handlers: Parameters<typeof BackHandler.addEventListener>[1][] = []
  jest.spyOn(BackHandler, 'addEventListener').mockImplementation((_event, handler) => {
    handlers.push(handler)
    return {remove: () => handlers.splice(handlers.indexOf(handler), 1)}
  })
  const settle = () => act(async () => jest.advanceTimersByTimeAsync(500))
  const continueFlow = async (from: string) => {
    await fireEvent.press(screen.getByText(from))
    await settle()
  }
  const press = {} as Parameters<(typeof handlers)[number]>[0]
  const goBack = async () => {
    await act(async () => void handlers.findLast(handler => handler(press)))
    await settle()
  }
  await render(<Window />)
  await settle()
  await continueFlow('guests')
  await goBack()
  expect(screen.getByText('guests')).toBeOnTheScreen()
  await continueFlow('guests')
  await continueFlow('question')
  await goBack()
  expect(screen.getByText('saving')).toBeOnTheScreen()
  expect(closeWindow).not.toHaveBeenCalled()
  await continueFlow('saving')
  await goBack()
  expect(closeWindow).toHaveBeenCalledTimes(1)
  jest.useRealTimers()
})
