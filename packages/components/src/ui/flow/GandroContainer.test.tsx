import {act, fireEvent, render, screen} from '@testing-library/react-native'
import {useContext, useState} from 'react'
import {Text} from 'react-native'
import {GandroContainer} from './GandroContainer'
import {GandroContext} from './GandroContext'
import {GandroStep, type GandroStepComponentProps} from './GandroStep'

function Step({screenName, visible}: GandroStepComponentProps) {
  const {onBack, onNext} = useContext(GandroContext)
  const [presses, setPresses] = useState(0)
  const next = () => {
    setPresses(presses + 1)
    void onNext({from: screenName})
  }
  return visible ? (
    <>
      <Text>{`${screenName}, pressed ${presses}`}</Text>
      <Text onPress={next}>next</Text>
      <Text onPress={onBack}>back</Text>
    </>
  ) : null
}

function SkippedStep() {
  return <Text>skipped</Text>
}
SkippedStep.shouldShow = async ({isMember}: {isMember: boolean}) => !isMember

const settle = () => act(async () => jest.advanceTimersByTimeAsync(500))

it('starts when its data is ready, goes through the steps and keeps their state', async () => {
  jest.useFakeTimers()
  const onComplete = jest.fn()
  const flow = (ready: boolean) => (
    <GandroContainer
      context="joinFlow"
      contextData={{isMember: true}}
      onComplete={onComplete}
      ready={ready}
    >
      {false}
      <GandroStep component={Step} screenName="name" />
      <GandroStep component={SkippedStep} screenName="welcome" />
      <GandroStep component={Step} screenName="photo" />
    </GandroContainer>
  )
  await render(flow(false))
  await settle()
  expect(screen.queryByText('next')).toBeNull()

  await screen.rerender(flow(true))
  await settle()
  await fireEvent.press(screen.getByText('next'))
  await settle()
  expect(screen.getByText('photo, pressed 0')).toBeOnTheScreen()
  await fireEvent.press(screen.getByText('back'))
  await settle()
  expect(screen.getByText('name, pressed 1')).toBeOnTheScreen()

  await fireEvent.press(screen.getByText('next'))
  await settle()
  await fireEvent.press(screen.getByText('next'))
  await settle()
  expect(onComplete).toHaveBeenCalledWith({from: 'photo'})
  jest.useRealTimers()
})
