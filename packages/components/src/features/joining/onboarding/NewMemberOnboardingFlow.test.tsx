import {configureStore} from '@reduxjs/toolkit'
import {QueryClient, QueryClientProvider} from '@tanstack/react-query'
import {act, fireEvent, render, screen} from '@testing-library/react-native'
import {BackHandler, Platform} from 'react-native'
import {SafeAreaInsetsContext} from 'react-native-safe-area-context'
import {Provider} from 'react-redux'
import {
  PrivateInfoFormProvider,
  type PrivateInfoFormState,
} from '@/features/account/privateInfo/PrivateInfoFormProvider'
import type {PrivateInfoFormValues} from '@/features/account/privateInfo/PrivateInfoSchema'
import {usePrivateInfo} from '@/features/account/privateInfo/usePrivateInfo'
import {LoggingContext} from '@/model/analytics/LoggingContext'
import {LoggingService} from '@/model/analytics/LoggingService'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {WelcomeMessageQueryKey} from '@/model/groups/welcome/useWelcomeMessageQuery'
import {WelcomeMessageFirebase} from '@/model/groups/welcome/WelcomeMessageFirebase'
import {partialNavigation, ZorviNavigationProvider} from '@/model/navigation/useZorviNavigation'
import {startTranslations} from '@/translations/startTranslations'
import {SnackbarDispatchContext} from '@/ui/overlays/snackbar/SnackbarContext'
import {NewMemberOnboardingFlow} from './NewMemberOnboardingFlow'

jest.mock('@react-navigation/native', () => ({
  ...jest.requireActual<object>('@react-navigation/native'),
  useIsFocused: () => true,
}))
jest.mock('@/model/data/calls/FirebaseFunctionsCallable')
jest.mock('@/features/account/privateInfo/usePrivateInfo')
jest.mock('@/features/account/privateInfo/AnswersGuard', () => ({AnswersGuard: () => null}))
jest.mock('@/features/account/privateInfo/PrivateInfoForm', () => ({PrivateInfoForm: () => null}))
jest.mock('@/features/account/privateInfo/PrivateInfoFormProvider')
jest.mock('@/ui/forms/LeaveGuard', () => ({LeaveGuard: () => null}))
jest.mock('@/ui/people/useUserProfile', () => ({
  useUserPhotoUrl: () => '',
  useUserProfile: () => ({fullName: 'Ada'}),
  useUserProfileListener: () => undefined,
}))

const fetchMessage = jest.spyOn(WelcomeMessageFirebase, 'Fetch')
const setHasPrivateInfo = (userHasCompletedPrivateInfo: boolean) =>
  jest.mocked(usePrivateInfo).mockReturnValue({isLoading: false, userHasCompletedPrivateInfo})

beforeEach(() => {
  jest.useFakeTimers()
  startTranslations()
  setHasPrivateInfo(true)
  fetchMessage.mockResolvedValue(null)
})
afterEach(() => jest.useRealTimers())

const wait = () => act(async () => jest.advanceTimersByTimeAsync(500))
/** The first wait renders loaded data. The second lets the flow move to its next step. */
const settle = async () => {
  await wait()
  await wait()
}
const noInsets = {bottom: 0, left: 0, right: 0, top: 0}
const completeProfile = {
  FIELD_USER_AVATAR_URI: 'https://example.com/mia.jpg',
  FIELD_USER_BIO: 'Likes owls',
  FIELD_USER_GOALS: 'Owls',
  firstName: 'Mia',
  userSettingsFetched: true,
}

const open = async (settings: object = {}) => {
  const state = {
    auth: {activeUserId: 'u1'},
    communities: {FIELD_ACTIVE_COMMUNITY_ID: 'c1'},
    communityProfiles: {},
    userDevices: {},
    userProfiles: {},
    userSettings: {...completeProfile, ...settings},
  }
  const logger = new LoggingService()
  const logError = jest.spyOn(logger, 'logError')
  const openDrawer = jest.fn()
  const queryClient = new QueryClient({defaultOptions: {queries: {retry: false}}})
  await render(
    <QueryClientProvider client={queryClient}>
      <Provider store={configureStore({reducer: () => state})}>
        <LoggingContext value={logger}>
          <ZorviNavigationProvider value={partialNavigation({openDrawer})}>
            <SnackbarDispatchContext value={jest.fn()}>
              <SafeAreaInsetsContext value={noInsets}>
                <CommunityContext
                  value={{communityId: 'c1', communityProfile: {communityName: 'Night Owls'}}}
                >
                  <NewMemberOnboardingFlow />
                </CommunityContext>
              </SafeAreaInsetsContext>
            </SnackbarDispatchContext>
          </ZorviNavigationProvider>
        </LoggingContext>
      </Provider>
    </QueryClientProvider>,
  )
  await settle()
  return {logError, openDrawer, queryClient}
}

it.each([
  ['shows the welcome message', true, 'NewMember_Welcome_Next'],
  ['skips a disabled welcome message', false, 'NewGroup_CongratsDone'],
])('%s', async (_, enabled, firstButton) => {
  fetchMessage.mockResolvedValue({enabled, greeterUserId: 'u2', message: 'Hello!'})
  await open()
  expect(screen.getByTestId(firstButton)).toBeOnTheScreen()
})

it('shows only the welcome message to members who joined by registering for an event', async () => {
  fetchMessage.mockResolvedValue({enabled: true, greeterUserId: 'u2', message: 'Hello!'})
  await open({FIELD_USER_BIO: '', groupSettings: {c1: {onboardingRequired: 'greeting'}}})
  await fireEvent.press(screen.getByTestId('NewMember_Welcome_Next'))
  await settle()
  expect(screen.getByTestId('NewGroup_CongratsDone')).toBeOnTheScreen()
})

it('keeps its step and input when it is closed, and when a failed request is retried', async () => {
  fetchMessage.mockRejectedValue(new Error('offline'))
  const {openDrawer, queryClient} = await open({FIELD_USER_BIO: ''})
  await fireEvent.changeText(screen.getByLabelText('About Me'), 'Half a sentence')

  await fireEvent.press(screen.getByLabelText('close'))
  expect(openDrawer).toHaveBeenCalledTimes(1)

  fetchMessage.mockReturnValue(new Promise(() => {}))
  void queryClient.refetchQueries({queryKey: WelcomeMessageQueryKey('c1')})
  await settle()
  expect(screen.getByLabelText('About Me')).toHaveProp('value', 'Half a sentence')
  expect(screen.getByTestId('NewMember_AddBackground_Next')).toBeOnTheScreen()
})

type BackPressHandler = Parameters<typeof BackHandler.addEventListener>[1]

it('handles the Android back button on all steps but the first', async () => {
  jest.replaceProperty(Platform, 'OS', 'android')
  const handlers = new Set<BackPressHandler>()
  jest.spyOn(BackHandler, 'addEventListener').mockImplementation((_event, handler) => {
    handlers.add(handler)
    return {remove: () => handlers.delete(handler)}
  })
  const press = {} as Parameters<BackPressHandler>[0]
  const goBack = () => act(async () => [...handlers].map(handler => handler(press)))
  fetchMessage.mockResolvedValue({enabled: true, greeterUserId: 'u2', message: 'Hello!'})
  const {openDrawer} = await open({FIELD_USER_BIO: ''})
  expect(handlers.size).toBe(0)

  await fireEvent.press(screen.getByTestId('NewMember_Welcome_Next'))
  await settle()
  expect(screen.getByTestId('NewMember_AddBackground_Next')).toBeOnTheScreen()
  await goBack()
  expect(screen.getByTestId('NewMember_Welcome_Next')).toBeOnTheScreen()
  expect(handlers.size).toBe(0)
  expect(openDrawer).not.toHaveBeenCalled()
})

it('logs no private answers when saving fails, and lets the user retry', async () => {
  setHasPrivateInfo(false)
  const answers = {birthDay: '24', customResponses: {}, gender: 'decline'} as PrivateInfoFormValues
  jest
    .mocked(PrivateInfoFormProvider)
    .mockImplementation(({children, onSubmit}) => (
      <>{children({submit: () => void onSubmit(answers)} as PrivateInfoFormState)}</>
    ))
  const error = new Error('offline')
  jest.mocked(FirebaseFunctionsCallable).mockRejectedValue(error)
  const {logError} = await open()
  await fireEvent.press(screen.getByTestId('NewMember_PrivateInfo_Next'))
  await settle()
  expect(logError.mock.calls).toEqual([[error, 'saving private info', {communityId: 'c1'}]])
  expect(screen.getByTestId('NewMember_PrivateInfo_Next')).toBeEnabled()
})
