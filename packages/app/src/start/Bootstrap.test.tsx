import {combineReducers, configureStore} from '@reduxjs/toolkit'
import {act, render} from '@testing-library/react-native'
import {createStore, Provider as AtomProvider} from 'jotai'
import {AppState, type AppStateStatus, Platform} from 'react-native'
import {Provider} from 'react-redux'
import {LoggingContext} from '@/model/analytics/LoggingContext'
import {type AnalyticsLogger, LoggingService} from '@/model/analytics/LoggingService'
import {SignedInAction} from '@/model/auth/authActions'
import {AuthReducer} from '@/model/auth/authSlice'
import {NotificationsService} from '@/model/notifications/NotificationsService'
import * as device from '@/model/notifications/userDevice'
import {OtaUpdateStatusAtom} from '../updates/otaUpdateStatusAtom'
import {Bootstrap} from './Bootstrap'

jest.mock('@/model/notifications/userDevice', () => ({
  FirebaseSetIosBadgeCount: jest.fn(async () => undefined),
  FirebaseUpdateFcmToken: jest.fn(async () => undefined),
  updateNotificationPermissions: jest.fn(async () => undefined),
  updateUserDevice: jest.fn(() => () => Promise.reject(new Error('offline'))),
}))

type UpdateStatus = 'noUpdateAvailable' | 'unknown' | 'updateAvailable'

const start = async (os: 'android' | 'ios', updateStatus: UpdateStatus = 'unknown') => {
  jest.replaceProperty(Platform, 'OS', os)
  const listeners = new Set<(state: AppStateStatus) => void>()
  jest.spyOn(AppState, 'addEventListener').mockImplementation((event, listener) => {
    if (event === 'change') listeners.add(listener)
    return {remove: () => void listeners.delete(listener)}
  })
  const store = configureStore({reducer: combineReducers({auth: AuthReducer})})
  const events: string[] = []
  const logger: AnalyticsLogger = {
    flush: () => undefined,
    logError: () => undefined,
    logEvent: event => events.push(event),
    logFatal: () => undefined,
    logWarning: () => undefined,
    setCurrentScreen: () => undefined,
  }
  const atoms = createStore()
  atoms.set(OtaUpdateStatusAtom, updateStatus)
  await render(
    <AtomProvider store={atoms}>
      <Provider store={store}>
        <LoggingContext.Provider value={new LoggingService({logger})}>
          <Bootstrap />
        </LoggingContext.Provider>
      </Provider>
    </AtomProvider>,
  )
  const moveTo = (state: AppStateStatus) =>
    act(async () => listeners.forEach(listener => listener(state)))
  return {events, moveTo, store}
}

beforeEach(() => jest.clearAllMocks())
afterEach(() => jest.restoreAllMocks())

it.each([
  ['android', 0],
  ['ios', 3],
] as const)('reports app state changes of a signed-in user on %s', async (os, badgeResets) => {
  const {events, moveTo, store} = await start(os)
  await moveTo('background')
  expect(events).toEqual([])
  expect(device.updateUserDevice).not.toHaveBeenCalled()

  await act(async () => void store.dispatch(SignedInAction('maya')))
  expect(device.updateNotificationPermissions).toHaveBeenCalledTimes(1)
  for (const state of ['inactive', 'background', 'active'] as const) await moveTo(state)
  expect(events).toEqual(['App_Backgrounded', 'App_Foregrounded'])
  expect(device.updateUserDevice).toHaveBeenCalledTimes(2)
  expect(device.FirebaseUpdateFcmToken).toHaveBeenCalledTimes(1)
  expect(device.FirebaseSetIosBadgeCount).toHaveBeenCalledTimes(badgeResets)
})

it.each([
  ['updateAvailable', 0],
  ['noUpdateAvailable', 1],
] as const)('%s: new users are asked about notifications %i times', async (status, times) => {
  const ask = jest
    .spyOn(NotificationsService, 'requestPermissionsWithPrompt')
    .mockReturnValue(async () => undefined)
  await start('ios', status)
  expect(ask).toHaveBeenCalledTimes(times)
})
