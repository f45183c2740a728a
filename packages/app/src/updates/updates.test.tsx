import {combineReducers, configureStore} from '@reduxjs/toolkit'
import {QueryClientProvider} from '@tanstack/react-query'
import {act, fireEvent, render, screen} from '@testing-library/react-native'
import {createStore, Provider as AtomProvider} from 'jotai'
import {AppState, type AppStateStatus, Linking} from 'react-native'
import {PaperProvider} from 'react-native-paper'
import {Provider} from 'react-redux'
import {GetZorviConfig} from '@/config/ZorviConfig'
import {ZorviConfigContextProvider} from '@/config/ZorviConfigContext'
import {LoggingContext} from '@/model/analytics/LoggingContext'
import {type AnalyticsLogger, LoggingService} from '@/model/analytics/LoggingService'
import {createQueryClient} from '@/model/data/calls/queryClient'
import {Device} from '@/model/device/device'
import {SignedInAction, SignedOutAction} from '@/model/auth/authActions'
import {AuthReducer} from '@/model/auth/authSlice'
import {restartApp} from '@/model/device/restartApp'
import {withSystemWindow} from '@/model/device/systemWindows'
import {ShowAppUpgradeModalAtom} from '@/model/device/upgradePromptAtoms'
import {CommunitiesReducer} from '@/model/groups/communitiesSlice'
import {AppNavigationReducer} from '@/model/navigation/appNavigationSlice'
import {SetLastDeepLink} from '@/model/navigation/navigationActions'
import {selectNextRestartDeepLink} from '@/model/navigation/navigationSelectors'
import {AppStateReducer, UpdateLastSeenAppVersion} from '@/model/store/appStateSlice'
import {SendState} from '@/model/store/sendState'
import {storage} from '@/model/store/storage/storage'
import {ActionPendingUploadFinished, ActionPendingUploadStarted} from '@/model/store/uiActions'
import {UiReducer} from '@/model/store/uiSlice'
import {AppUpdateModal} from './AppUpdateModal'
import {OtaUpdateStatusAtom} from './otaUpdateStatusAtom'
import type {PendingUpdate} from './pendingUpdate'
import {updateService} from './updateService'
import {UpdatingZorviScreen} from './UpdatingZorviScreen'

const check = jest.spyOn(updateService, 'check')
const download = jest.spyOn(updateService, 'download')
const reload = jest.fn()
Reflect.set(globalThis, 'location', {reload})

const update = (fields: Partial<PendingUpdate> = {}): PendingUpdate => ({
  description: 'Faster chats',
  failedInstall: false,
  isMandatory: false,
  isPending: false,
  label: 'v7',
  packageHash: 'seven',
  packageSize: 5,
  ...fields,
})

let moveTo: (state: AppStateStatus) => void = () => undefined

beforeEach(() => {
  jest.useFakeTimers()
  storage.remove('LastInstalledUpdate')
  download.mockReset().mockResolvedValue()
  reload.mockReset()
  jest.spyOn(AppState, 'addEventListener').mockImplementation((_, listener) => {
    moveTo = listener
    return {remove: () => void (moveTo = () => undefined)}
  })
})
afterEach(() => jest.useRealTimers())

const pass = (milliseconds: number) =>
  act(async () => void (await jest.advanceTimersByTimeAsync(milliseconds)))

const start = async (
  offered: PendingUpdate | null,
  {lastSeenVersion = Device.appVersion, variant = 'prod'} = {},
) => {
  check.mockReset().mockResolvedValue(offered)
  const store = configureStore({
    reducer: combineReducers({
      appNavigation: AppNavigationReducer,
      appState: AppStateReducer,
      auth: AuthReducer,
      communities: CommunitiesReducer,
      ui: UiReducer,
    }),
  })
  store.dispatch(SignedInAction('maya'))
  store.dispatch(UpdateLastSeenAppVersion(lastSeenVersion))
  store.dispatch(SetLastDeepLink('/events/e1'))
  const atoms = createStore()
  const events: string[] = []
  const note = (event: string, context: unknown) =>
    events.push([event.replace('OtaUpdate_', ''), context].filter(Boolean).join(' '))
  const logger: AnalyticsLogger = {
    flush: () => undefined,
    logError: () => undefined,
    logEvent: (event, properties) => note(event, properties?.context),
    logFatal: () => undefined,
    logWarning: (_, message) => note(message, ''),
    setCurrentScreen: () => undefined,
  }
  await render(
    <QueryClientProvider client={createQueryClient()}>
      <AtomProvider store={atoms}>
        <Provider store={store}>
          <ZorviConfigContextProvider config={GetZorviConfig(variant)}>
            <LoggingContext.Provider value={new LoggingService({logger})}>
              <PaperProvider>
                <UpdatingZorviScreen saveState={async () => undefined} />
                <AppUpdateModal />
              </PaperProvider>
            </LoggingContext.Provider>
          </ZorviConfigContextProvider>
        </Provider>
      </AtomProvider>
    </QueryClientProvider>,
  )
  await pass(0)
  return {atoms, events, store}
}

it.each([
  ['the first start of a new app version', update(), {lastSeenVersion: '0.9'}, 'newAppVersion'],
  ['a mandatory update', update({isMandatory: true}), {}, 'mandatory'],
])('%s installs immediately and reopens the last screen', async (_, offered, run, context) => {
  const {events, store} = await start(offered, run)
  await pass(999)
  expect(reload).not.toHaveBeenCalled()
  await pass(1)
  expect(reload).toHaveBeenCalledTimes(1)
  expect(events.filter(event => event !== 'NewAppVersionDetected')).toEqual([
    `UpdateRequired ${context}`,
    `UpdateDownloaded ${context}`,
    `UpdateInstalled ${context}`,
  ])
  expect(selectNextRestartDeepLink(store.getState())).toBe('/events/e1')
  expect(store.getState().appState.lastSeenAppVersion).toBe(Device.appVersion)
})

const stayInBackground = async (seconds: number, meanwhile?: () => void) => {
  await act(async () => moveTo('background'))
  await pass(seconds * 1000)
  meanwhile?.()
  await act(async () => moveTo('active'))
}

it('other updates wait until the app has been in the background for 30 seconds', async () => {
  const {store} = await start(update())
  await stayInBackground(29)
  await pass(60_000)
  // On iOS, the app becomes active again after the user has looked at notifications.
  await act(async () => moveTo('active'))
  // Somebody who presses a notification of the same event again stays there, too.
  for (const link of ['/events/e2', '/events/e2']) {
    await stayInBackground(60, () => store.dispatch(SetLastDeepLink(link)))
  }
  expect(reload).not.toHaveBeenCalled()
  await stayInBackground(30)
  expect(reload).toHaveBeenCalledTimes(1)
})

it("an update doesn't interrupt a picker, dialog, upload or sign-in", async () => {
  const {atoms, store} = await start(update())
  // The picker returns its result while the app is becoming active.
  let pick = () => {}
  void withSystemWindow(() => new Promise<void>(resolve => (pick = resolve)))
  await stayInBackground(60, pick)
  store.dispatch(ActionPendingUploadStarted({uploadId: 'photo'}))
  await stayInBackground(60)
  store.dispatch(ActionPendingUploadFinished({sendState: SendState.SUCCESS, uploadId: 'photo'}))
  await act(async () => atoms.set(ShowAppUpgradeModalAtom, true))
  await stayInBackground(60)
  await act(async () => atoms.set(ShowAppUpgradeModalAtom, false))
  store.dispatch(SignedOutAction(''))
  await stayInBackground(60)
  expect(reload).not.toHaveBeenCalled()
  store.dispatch(SignedInAction('maya'))
  await stayInBackground(60)
  expect(reload).toHaveBeenCalledTimes(1)
})

it('a mandatory update that is found while the user is paying is installed later', async () => {
  let pay = () => {}
  void withSystemWindow(() => new Promise<void>(resolve => (pay = resolve)))
  await start(update({isMandatory: true}))
  await pass(5000)
  expect(reload).not.toHaveBeenCalled()
  await act(async () => pay())
  await stayInBackground(60)
  expect(reload).toHaveBeenCalledTimes(1)
})

it("an update that is already downloaded isn't downloaded again", async () => {
  const {atoms, events} = await start(update({isMandatory: true, isPending: true}))
  expect(events).toEqual(['UpdatePending'])
  expect(atoms.get(OtaUpdateStatusAtom)).toBe('updateAvailable')
})

it.each([
  ['that the service reports as failed', {failedInstall: true, isPending: true}, ''],
  ['that is offered again after it was installed', {}, 'seven'],
])("a mandatory update %s isn't installed again", async (_, fields, lastInstalled) => {
  storage.set('LastInstalledUpdate', lastInstalled)
  const {atoms} = await start(update({isMandatory: true, ...fields}))
  await pass(5000)
  expect(download).not.toHaveBeenCalled()
  expect(atoms.get(OtaUpdateStatusAtom)).toBe('noUpdateAvailable')
})

it.each([
  ['fails', () => Promise.reject(new Error('connection lost'))],
  ['takes minutes', () => new Promise<void>(() => undefined)],
])('a download that %s leaves the app usable and allows restarts', async (_, fail) => {
  download.mockImplementation(fail)
  const {events, store} = await start(update({isMandatory: true}))
  await pass(60_000)
  expect(events).toEqual(['UpdateRequired mandatory', 'otaupdate unknown error'])
  expect(selectNextRestartDeepLink(store.getState())).toBe('')
  expect(reload).not.toHaveBeenCalled()
  restartApp()
  expect(reload).toHaveBeenCalledTimes(1)
})

it("end-to-end tests don't check for updates", async () => {
  const {atoms} = await start(update({isMandatory: true}), {variant: 'e2e'})
  expect(check).not.toHaveBeenCalled()
  expect(atoms.get(OtaUpdateStatusAtom)).toBe('noUpdateAvailable')
})

it.each([
  ['installs an available update', update(), ['App_Update', 'UpdateRequired minVersionRequired']],
  ['opens the app store if there is no update', null, ['App_Update', 'Nav_AppStore']],
])('the update prompt %s', async (_, offered, expected) => {
  jest.spyOn(Linking, 'openURL').mockResolvedValue()
  const {atoms, events} = await start(offered)
  await act(async () => atoms.set(ShowAppUpgradeModalAtom, true))
  await pass(500)
  events.length = 0
  await fireEvent.press(screen.getByText('Update Zorvi'))
  expect(events.slice(0, 2)).toEqual(expected)
})

it('the update prompt finds an update that was released after the app started', async () => {
  const {atoms, events} = await start(null)
  check.mockResolvedValue(update())
  await act(async () => atoms.set(ShowAppUpgradeModalAtom, true))
  await pass(500)
  await fireEvent.press(screen.getByText('Update Zorvi'))
  expect(events).toContain('UpdateRequired minVersionRequired')
  await pass(1000)
  expect(reload).toHaveBeenCalledTimes(1)
})
