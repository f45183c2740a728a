import {act, render, screen} from '@testing-library/react-native'
import {type ReactNode, useEffect} from 'react'
import {PaperProvider} from 'react-native-paper'
import {GetZorviConfig} from '@/config/ZorviConfig'
import {ZorviConfigContextProvider} from '@/config/ZorviConfigContext'
import {FullScreenToast, type ToastOptions} from './FullScreenToast'
import {FullScreenToastContextProvider, useFullScreenToast} from './useFullScreenToast'

beforeEach(() => jest.useFakeTimers())
afterEach(() => jest.useRealTimers())

const pass = (milliseconds: number) => act(async () => jest.advanceTimersByTime(milliseconds))

const inApp = (content: ReactNode, isAnimated = true) => (
  <ZorviConfigContextProvider config={{...GetZorviConfig(), ANIMATIONS_DISABLED: !isAnimated}}>
    <PaperProvider>{content}</PaperProvider>
  </ZorviConfigContextProvider>
)

it.each([
  ['after three seconds', {}, true, 3000],
  ['immediately without animations', {}, false, 20],
  ['after three seconds if a test needs to find it', {testID: 'copied'}, false, 3000],
])('closes %s', async (_, options, isAnimated, delay) => {
  const onDismiss = jest.fn()
  await render(inApp(<FullScreenToast {...options} onDismiss={onDismiss} visible />, isAnimated))
  await pass(delay - 1)
  expect(onDismiss).not.toHaveBeenCalled()
  await pass(1)
  expect(onDismiss).toHaveBeenCalledTimes(1)
})

it("doesn't reuse options of the previous toast", async () => {
  const onDismiss = jest.fn()
  let show: (options: ToastOptions) => void = () => undefined
  function Screen() {
    const showToast = useFullScreenToast()
    useEffect(() => {
      show = showToast
    }, [showToast])
    return null
  }
  await render(
    inApp(
      <FullScreenToastContextProvider>
        <Screen />
      </FullScreenToastContextProvider>,
    ),
  )
  await act(async () => show({onDismiss, subtext: 'It failed', text: 'first'}))
  await pass(2000)
  await act(async () => show({text: 'second'}))
  expect(screen.queryByText('It failed')).toBeNull()
  await pass(2999)
  expect(screen.getByText('second')).toBeOnTheScreen()
  await pass(1)
  expect(screen.queryByText('second')).toBeNull()
  expect(onDismiss).not.toHaveBeenCalled()
})
