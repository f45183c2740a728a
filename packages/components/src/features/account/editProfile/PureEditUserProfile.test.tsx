import {configureStore} from '@reduxjs/toolkit'
import {act, fireEvent, render, screen} from '@testing-library/react-native'
import {useState} from 'react'
import {Text} from 'react-native'
import {Provider} from 'react-redux'
import {EditUserProfileMode, EditUserProfileState} from '@/model/account/editUserProfileState'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import type {NamedPerson} from '@/model/members/nameHelpers'
import {startTranslations} from '@/translations/startTranslations'
import {SnackbarDispatchContext} from '@/ui/overlays/snackbar/SnackbarContext'
import {PureEditUserProfile} from './PureEditUserProfile'

jest.mock('@/model/data/calls/FirebaseFunctionsCallable')

let finishSaving = (_error?: Error) => {}
beforeEach(() => {
  startTranslations()
  jest.mocked(FirebaseFunctionsCallable).mockReset()
  jest.mocked(FirebaseFunctionsCallable).mockImplementation(
    () =>
      new Promise((resolve, reject) => {
        finishSaving = error => (error ? reject(error) : resolve({data: null}))
      }),
  )
})

const stateNames = Object.keys(EditUserProfileState)

type HostProps = {names?: NamedPerson; onSuccess: () => Promise<unknown>}

function Host({names: {firstName = '', fullName, lastName = ''} = {}, onSuccess}: HostProps) {
  const [state, setState] = useState<EditUserProfileState>(EditUserProfileState.EMPTY)
  return (
    <>
      <PureEditUserProfile
        hideLongFormFields
        initialFirstName={firstName}
        initialLastName={lastName}
        mode={EditUserProfileMode.NEW_MEMBER_ONBOARDING}
        onSuccess={onSuccess}
        setState={setState}
        state={state}
        userBio="Likes owls"
        userFullName={fullName}
        userGoals=""
        userId="u1"
        userProfilePhotoUri=""
      />
      <Text onPress={() => setState(EditUserProfileState.SUBMIT_START)} testID="next">
        {stateNames[state]}
      </Text>
    </>
  )
}

const store = configureStore({reducer: () => ({auth: {}, userSettings: {}})})
const renderForm = (props: HostProps) => (
  <Provider store={store}>
    <SnackbarDispatchContext value={jest.fn()}>
      <Host {...props} />
    </SnackbarDispatchContext>
  </Provider>
)

const submit = async (firstName: string, lastName = '', names?: NamedPerson) => {
  const onSuccess = jest.fn(async () => undefined)
  await render(renderForm({names, onSuccess}))
  await fireEvent.changeText(screen.getByTestId('first-name-input'), firstName)
  await fireEvent.changeText(screen.getByTestId('last-name-input'), lastName)
  await fireEvent.press(screen.getByTestId('next'))
  return onSuccess
}

it('saves trimmed values, then continues', async () => {
  const onSuccess = await submit(' Mia ')
  expect(FirebaseFunctionsCallable).toHaveBeenCalledWith(
    expect.objectContaining({
      payload: expect.objectContaining({
        settings: {firstName: 'Mia', fullName: 'Mia', lastName: ''},
      }),
    }),
  )
  expect(onSuccess).not.toHaveBeenCalled()
  expect(screen.getByTestId('next')).toHaveTextContent('SUBMIT_START')
  await act(async () => finishSaving())
  expect(onSuccess).toHaveBeenCalledTimes(1)
  expect(screen.getByTestId('next')).toHaveTextContent('POPULATED')
})

it.each([
  ['isn’t saved if unchanged', '健太', []],
  ['keeps that order when a name changes', '謙太', ['藤原 謙太']],
])('a full name that starts with the last name %s', async (_, firstName, savedNames) => {
  await submit(firstName, '藤原', {firstName: '健太', fullName: '藤原 健太', lastName: '藤原'})
  expect(jest.mocked(FirebaseFunctionsCallable).mock.calls).toMatchObject(
    savedNames.map(fullName => [{payload: {settings: {fullName}}}]),
  )
})

it('shows an error and doesn’t continue when saving fails', async () => {
  const onSuccess = await submit(' Mia')
  await act(async () => finishSaving(new Error('offline')))
  expect(screen.getByText(/unable to update your settings/)).toBeOnTheScreen()
  expect(screen.getByTestId('next')).toHaveTextContent('SUBMIT_FAILURE')
  expect(onSuccess).not.toHaveBeenCalled()
})

it.each([
  ['no first name', '', ''],
  ['a digit in the first name', 'M1a', ''],
  ['a digit in the last name', 'Mia', 'W0ng'],
])('saves nothing with %s', async (_, firstName, lastName) => {
  const onSuccess = await submit(firstName, lastName)
  expect(screen.getByText(/symbols or numbers/)).toBeOnTheScreen()
  expect(screen.getByTestId('next')).toHaveTextContent('SUBMIT_FAILURE')
  expect(FirebaseFunctionsCallable).not.toHaveBeenCalled()
  expect(onSuccess).not.toHaveBeenCalled()
})

it('shows names that are loaded or changed after a failed attempt', async () => {
  const onSuccess = async () => undefined
  const {rerender} = await render(renderForm({onSuccess}))
  await fireEvent.press(screen.getByTestId('next'))
  await rerender(renderForm({names: {firstName: 'Mia', lastName: 'Wong'}, onSuccess}))
  expect(screen.getByTestId('first-name-input')).toHaveProp('value', 'Mia')
  expect(screen.getByTestId('last-name-input')).toHaveProp('value', 'Wong')
})
