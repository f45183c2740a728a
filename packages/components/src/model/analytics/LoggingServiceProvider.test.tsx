/*
 * Runs the real provider, loggers and queue with fake service clients that write what they receive
 * to one list. The test moves fake time and the sign-in state forward step by step and checks what
 * was sent, in which order and for which user.
 */
import {configureStore, createAction, createReducer} from '@reduxjs/toolkit'
import {act, render} from '@testing-library/react-native'
import {useEffect} from 'react'
import {Provider, useSelector} from 'react-redux'
import {AnalyticsEvent} from './AnalyticsEvent'
import {useLoggingService} from './LoggingContext'
import {LoggingServiceProvider} from './LoggingServiceProvider'
import type {LoggingSelectors} from './useLoggingInputs'

type State = {isStable: boolean; userId: string}

/**
 * Jest moves the jest.mock calls above the imports and lets their factories use outer variables
 * only if the names start with "mock".
 */
const mockSent: string[] = []

jest.mock('./services/mixpanelClient', () => ({
  openMixpanel: async () => ({
    identify: (id: string) => mockSent.push(`visitor ${id}`),
    register: () => undefined,
    track: (event: string) => mockSent.push(event),
  }),
}))
jest.mock('./services/amplitudeClient', () => ({
  openAmplitude: async () => ({
    identify: () => undefined,
    // Records the user that arrives with the event, which shows whether a queued event kept its
    // own user.
    logEvent: (event: string, _: unknown, {userId}: {userId: string}) =>
      mockSent.push(`${userId} ${event}`),
    setUserId: () => undefined,
  }),
}))
jest.mock('@/model/data/FirebaseInstallations', () => ({
  FirebaseInstallations: {getId: async () => 'installation'},
}))

/**
 * One shared object, because a selector that returned a new object each time would look like a
 * change of state at every check.
 */
const noGroup = {}
const selectors: LoggingSelectors<State> = {
  selectActiveCommunityMember: () => null,
  selectActiveCommunityProfile: () => noGroup,
  selectActiveDiscoveryGroup: () => null,
  selectActiveUserCommunityIds: () => undefined,
  selectActiveUserCommunityNames: () => undefined,
  selectActiveUserExperiments: () => undefined,
  selectActiveUserHasProfilePhoto: () => false,
  selectActiveUserId: ({userId}) => userId,
  selectActiveUserIsAdminInActiveCommunity: () => false,
  selectActiveUserIsAmbassadorInActiveCommunity: () => false,
  selectActiveUserProfile: () => null,
  selectAuthPhoneNumber: () => '',
  selectAuthStateIsStable: ({isStable}) => isStable,
  selectDevicePermissions: () => null,
  selectLanguage: () => 'en',
  selectTrackingParams: () => noGroup,
  selectUserSettings: () => null,
}

const AuthChanged = createAction<State>('test/AuthChanged')

function Screen() {
  const logger = useLoggingService()
  const userId = useSelector((state: State) => state.userId)
  // Logs one event when the screen appears and one more whenever the user changes, so each sign-in
  // below adds exactly one.
  useEffect(() => logger.logEvent(AnalyticsEvent.BACK), [logger, userId])
  return null
}

it('clients connect after the first screen, and events keep the user who was signed in', async () => {
  jest.useFakeTimers()
  const initialState: State = {isStable: false, userId: ''}
  const store = configureStore({
    reducer: createReducer(initialState, builder =>
      builder.addCase(AuthChanged, (_, {payload}) => payload),
    ),
  })
  const change = (userId: string) =>
    act(async () => void store.dispatch(AuthChanged({isStable: true, userId})))
  await render(
    <Provider store={store}>
      <LoggingServiceProvider selectors={selectors}>
        <Screen />
      </LoggingServiceProvider>
    </Provider>,
  )
  // Five times the delay of the clients, yet nothing may connect, because the sign-in state isn't
  // stable yet.
  await act(() => jest.advanceTimersByTimeAsync(5000))
  // Makes the state stable but keeps the empty user id, so the screen logs nothing new and the
  // delay of one second starts here.
  await change('')
  expect(mockSent).toEqual([])
  await act(() => jest.advanceTimersByTimeAsync(1000))
  // The event from the first render waited in the queue and arrives after the visitor has been
  // identified.
  expect(mockSent).toEqual(['visitor installation', 'Back'])
  await change('anna')
  await change('ben')
  expect(mockSent.slice(2)).toEqual(['anna Back', 'ben Back'])
})
