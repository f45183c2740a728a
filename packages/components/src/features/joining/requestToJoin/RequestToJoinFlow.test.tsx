import {createNavigationContainerRef, NavigationContainer} from '@react-navigation/native'
import {createNativeStackNavigator} from '@react-navigation/native-stack'
import {configureStore} from '@reduxjs/toolkit'
import {QueryClient, QueryClientProvider} from '@tanstack/react-query'
import {act, fireEvent, render, screen} from '@testing-library/react-native'
import {Text} from 'react-native'
import {SafeAreaInsetsContext} from 'react-native-safe-area-context'
import {Provider} from 'react-redux'
import {LoginAndRegistrationForm} from '@/features/auth/login/LoginAndRegistrationForm'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {startTranslations} from '@/translations/startTranslations'
import {SnackbarProvider} from '@/ui/overlays/snackbar/SnackbarProvider'
import {InternalRequestToJoinFlow, RequestToJoinFlow} from './RequestToJoinFlow'
import {RequestToJoinFlowContext} from './RequestToJoinFlowContext'

jest.mock('@/model/data/calls/FirebaseFunctionsCallable')
jest.mock('@/features/auth/login/LoginAndRegistrationForm', () => ({
  LoginAndRegistrationForm: jest.fn(),
}))
jest.mock('@/model/groups/profile/useCommunityProfile', () => ({
  useCommunityProfile: () => null,
}))

beforeEach(() => {
  jest.useFakeTimers()
  startTranslations()
  jest.mocked(FirebaseFunctionsCallable).mockResolvedValue({data: null})
})
afterEach(() => jest.useRealTimers())

const Stack = createNativeStackNavigator()
const navigationRef = createNavigationContainerRef<Record<'Group' | 'Other', undefined>>()
const noInsets = {bottom: 0, left: 0, right: 0, top: 0}
const wait = () => act(async () => jest.advanceTimersByTimeAsync(500))
/** The first wait renders loaded data. The second lets the flow move to its next step. */
const settle = async () => {
  await wait()
  await wait()
}

const open = async (settings: object, activeUserId = 'u1', Flow = RequestToJoinFlow) => {
  const calls: string[] = []
  const client = new QueryClient()
  client.setQueryData(['communityMemberPrivateInfo', 'c1', 'u1'], null)
  const state = {
    auth: {activeUserId},
    communities: {},
    communityProfiles: {},
    ui: {},
    userDevices: {},
    userProfiles: {},
    userSettings: {
      FIELD_USER_AVATAR_URI: 'https://example.com/mia.jpg',
      userSettingsFetched: true,
      ...settings,
    },
  }
  const flow = (
    <CommunityContext value={{communityId: 'c1', communityProfile: null}}>
      <Flow
        onDismiss={() => calls.push('dismiss')}
        onSuccess={() => calls.push('success')}
        visible
      />
    </CommunityContext>
  )
  await render(
    <Provider store={configureStore({reducer: () => state})}>
      <QueryClientProvider client={client}>
        <SafeAreaInsetsContext value={noInsets}>
          <SnackbarProvider>
            <NavigationContainer ref={navigationRef}>
              <Stack.Navigator>
                <Stack.Screen name="Group">{() => flow}</Stack.Screen>
                <Stack.Screen name="Other">{() => null}</Stack.Screen>
              </Stack.Navigator>
            </NavigationContainer>
          </SnackbarProvider>
        </SafeAreaInsetsContext>
      </QueryClientProvider>
    </Provider>,
  )
  await settle()
  return calls
}

it('completes at once if the user’s profile is complete', async () => {
  const calls = await open({firstName: 'Mia'})
  expect(calls[0]).toBe('success')
  expect(screen.queryByTestId('Discovery_SaveUserProfile')).toBeNull()
})

it('asks for a missing name, and saves it before it completes', async () => {
  const calls = await open({})
  await fireEvent.changeText(screen.getByTestId('first-name-input'), 'Mia')
  expect(calls).toEqual([])
  await fireEvent.press(screen.getByTestId('Discovery_SaveUserProfile'))
  await settle()
  expect(FirebaseFunctionsCallable).toHaveBeenCalled()
  expect(calls[0]).toBe('success')
})

it('completes when the user goes to the app store', async () => {
  const conditions = {
    flowIsReady: true,
    requiresPrivateInfo: false,
    showDownloadApp: true,
    showProfileStep: false,
  }
  const calls = await open({}, 'u1', props => (
    <RequestToJoinFlowContext value={conditions}>
      <InternalRequestToJoinFlow {...props} />
    </RequestToJoinFlowContext>
  ))
  expect(calls).toEqual([])
  await fireEvent.press(screen.getByTestId('Discovery_DownloadApp_Step'))
  await settle()
  expect(calls[0]).toBe('success')
})

it('asks before a notification discards what the user has typed', async () => {
  await open({})
  await fireEvent.changeText(screen.getByTestId('about-me-input'), 'I love gardens')
  await act(async () => navigationRef.reset({index: 0, routes: [{name: 'Other'}]}))
  await fireEvent.press(screen.getByText('Stay'))
  expect(screen.getByTestId('about-me-input')).toHaveProp('value', 'I love gardens')
})

it('asks visitors to sign in first', async () => {
  jest
    .mocked(LoginAndRegistrationForm)
    .mockImplementation(({onComplete}) => <Text onPress={() => onComplete('u1')}>sign in</Text>)
  const calls = await open({}, '')
  expect(screen.queryByTestId('first-name-input')).toBeNull()
  await fireEvent.press(screen.getByText('sign in'))
  await settle()
  expect(screen.getByTestId('first-name-input')).toBeOnTheScreen()
  expect(calls).toEqual([])
})

it('doesn’t report success when it is closed', async () => {
  const calls = await open({})
  await fireEvent.press(screen.getByLabelText('close'))
  expect(calls).toEqual(['dismiss'])
})

it('closes at once for a member', async () => {
  const calls = await open({FIELD_COMMUNITY_IDS: ['c1']})
  expect(calls).toEqual(['dismiss'])
  expect(screen.queryByTestId('first-name-input')).toBeNull()
})

it('can be closed while the user’s settings load', async () => {
  const calls = await open({userSettingsFetched: false})
  await fireEvent.press(screen.getByLabelText('close'))
  expect(calls).toEqual(['dismiss'])
})

it('doesn’t report success if it was closed with the system’s back button during the last request', async () => {
  const {promise, resolve} = Promise.withResolvers<{data: null}>()
  jest.mocked(FirebaseFunctionsCallable).mockReturnValue(promise)
  const calls = await open({})
  await fireEvent.changeText(screen.getByTestId('first-name-input'), 'Mia')
  await fireEvent.press(screen.getByTestId('Discovery_SaveUserProfile'))
  await settle()
  await screen.unmount()
  resolve({data: null})
  await settle()
  expect(calls).not.toContain('success')
})
