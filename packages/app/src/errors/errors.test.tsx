import {combineReducers, configureStore} from '@reduxjs/toolkit'
import {act, fireEvent, render, screen} from '@testing-library/react-native'
import {type ReactNode, useEffect, useState} from 'react'
import {Linking, Text} from 'react-native'
import {Provider} from 'react-redux'
import {
  ExperimentFlagOverridden,
  ExperimentsReducer,
} from '@/model/analytics/experiments/experimentsSlice'
import {LoggingContext} from '@/model/analytics/LoggingContext'
import {type AnalyticsLogger, LoggingService} from '@/model/analytics/LoggingService'
import {restartApp} from '@/model/device/restartApp'
import {catchReducerErrors} from '@/model/store/catchReducerErrors'
import {ResetForE2ETests, TriggerStoreError} from '@/model/store/uiActions'
import {UiReducer} from '@/model/store/uiSlice'
import {updateService} from '../updates/updateService'
import {ErrorBoundaries} from './ErrorBoundaries'
import {ResetForE2ETest} from './ResetForE2ETest'

jest.mock('@/model/device/restartApp')

let mockThrowOutside: (error: unknown) => void
jest.mock('./onUncaughtError', () => ({
  onUncaughtError: (handle: (error: unknown) => void) => {
    mockThrowOutside = handle
  },
}))

beforeEach(() => jest.useFakeTimers())
afterEach(() => jest.useRealTimers())

const open = async (content: ReactNode) => {
  const store = configureStore({
    middleware: getDefaultMiddleware => getDefaultMiddleware().concat(catchReducerErrors),
    reducer: combineReducers({experiments: ExperimentsReducer, ui: UiReducer}),
  })
  const logged: unknown[] = []
  const logger: AnalyticsLogger = {
    flush: () => undefined,
    logError: () => undefined,
    logEvent: (event, properties) => logged.push([event, properties]),
    logFatal: error => logged.push(['fatal', String(error)]),
    logWarning: () => undefined,
    setCurrentScreen: () => undefined,
  }
  await render(
    <Provider store={store}>
      <LoggingContext.Provider value={new LoggingService({logger})}>
        {content}
      </LoggingContext.Provider>
    </Provider>,
  )
  return {logged, store}
}

function Screen({fails = false}: {fails?: boolean}) {
  if (fails) throw new Error('drawing')
  return <Text>screen</Text>
}

const openScreen = () =>
  open(
    <ErrorBoundaries>
      <Screen />
    </ErrorBoundaries>,
  )

const findFallback = () => screen.queryByText('Our apologies!')

describe('the fallback screen shows', () => {
  it('after an error in a reducer, which is logged without field values', async () => {
    const {logged, store} = await openScreen()
    expect(findFallback()).toBeNull()
    const failing = {payload: {email: 'ann@zorvi.example'}, type: TriggerStoreError.type}
    await act(async () => void store.dispatch(failing))
    expect(findFallback()).toBeOnTheScreen()
    expect(screen.queryByText('screen')).toBeNull()
    const record = {action: failing.type, error: expect.any(String), payload: '["email"]'}
    expect(logged).toEqual([['App_StoreError', record]])
  })

  it('after a render error', async () => {
    const silence = jest.spyOn(console, 'error').mockReturnValue(undefined)
    const {logged} = await open(
      <ErrorBoundaries>
        <Screen fails />
      </ErrorBoundaries>,
    )
    silence.mockRestore()
    expect(findFallback()).toBeOnTheScreen()
    expect(logged).toEqual([['fatal', 'Error: drawing']])
  })

  it('after an error in a timer or event handler', async () => {
    const {logged} = await openScreen()
    await act(async () => mockThrowOutside(new Error('timer')))
    expect(findFallback()).toBeOnTheScreen()
    expect(logged).toEqual([['fatal', 'Error: timer']])
  })
})

it('downloads the latest update, which may contain the fix', async () => {
  const download = jest.spyOn(updateService, 'download').mockRejectedValue(new Error('No update'))
  await openScreen()
  expect(download).not.toHaveBeenCalled()
  await act(async () => mockThrowOutside(new Error('timer')))
  expect(findFallback()).toBeOnTheScreen()
  expect(download).toHaveBeenCalledTimes(1)
})

it('offers a reset with a restart, and a mail to support', async () => {
  const openLink = jest.spyOn(Linking, 'openURL').mockResolvedValue()
  const {store} = await openScreen()
  await act(async () => void store.dispatch(TriggerStoreError()))

  await fireEvent.press(screen.getByText('3. Contact us'))
  const mail = new URL(String(openLink.mock.calls[0]?.[0]))
  expect(mail.searchParams.get('subject')).toBe('Reporting a Zorvi issue')
  expect(mail.searchParams.get('body')).toMatch(/^Please describe .* reproduce it\.$/)
  openLink.mockRejectedValueOnce(new Error('There is no mail app'))
  await act(async () => jest.advanceTimersByTime(2000))
  await fireEvent.press(screen.getByText('3. Contact us'))
  expect(screen.getByText('support@zorvi.example')).toBeOnTheScreen()

  await fireEvent.press(screen.getByTestId('ErrorScreen_Reload'))
  expect(store.getState().ui.storeError).toBeNull()
  expect(screen.getByTestId('ErrorScreen_Reload')).toBeBusy()
  await act(async () => jest.advanceTimersByTime(1999))
  expect(restartApp).not.toHaveBeenCalled()
  await act(async () => jest.advanceTimersByTime(1))
  expect(restartApp).toHaveBeenCalledTimes(1)
})

it('a test reset clears the feature flags and remounts the app', async () => {
  let runs = 0
  function App() {
    const [run] = useState(() => ++runs)
    useEffect(() => () => void (runs += 10), [])
    return <Text>run {run}</Text>
  }
  const {store} = await open(
    <ResetForE2ETest>
      <App />
    </ResetForE2ETest>,
  )
  await act(async () => {
    store.dispatch(ExperimentFlagOverridden({flagName: 'Topics_CreateFlow', value: true}))
    store.dispatch(ResetForE2ETests())
  })
  expect(screen.queryByText(/run/)).toBeNull()
  await act(async () => jest.advanceTimersByTime(1))
  expect(screen.getByText('run 12')).toBeOnTheScreen()
  expect(store.getState().experiments.flagOverrides).toEqual({})
})
