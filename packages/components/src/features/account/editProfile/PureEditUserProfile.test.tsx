import {configureStore} from '@reduxjs/toolkit'
import {act, fireEvent, render, screen} from '@testing-library/react-native'
import {useState} from 'react'
import {Text} from 'react-native'
import {Provider} from 'react-redux'
import {SnackbarDispatchContext} from '../../../ui/overlays/SnackbarContext'
import {startTranslations} from '../../../ui/translations/startTranslations'
import {FirebaseFunctionsCallable} from '../../data/FirebaseFunctionsCallable'
import {EditUserProfileMode, EditUserProfileState} from './editUserProfileState'
import {PureEditUserProfile} from './PureEditUserProfile'

jest.mock('../../data/FirebaseFunctionsCallable')

let answerSave = (_error?: Error) => {}
beforeEach(() => {
  startTranslations()
  jest.mocked(FirebaseFunctionsCallable).mockReset()
  jest.mocked(FirebaseFunctionsCallable).mockImplementation(
    () =>
      new Promise((resolve, reject) => {
        answerSave = error => (error ? reject(error) : resolve({data: null}))
      }),
  )
})

const stateNames = Object.keys(EditUserProfileState)

function Host({mode, onSuccess}: {mode: EditUserProfileMode; onSuccess: () => Promise<unknown>}) {
  const [state, setState] = useState<EditUserProfileState>(EditUserProfileState.EMPTY)
  return (
    <>
      <PureEditUserProfile
        communityProfile={{communityName: 'Night Owls'}}
        initialFirstName=""
        initialLastName=""
        mode={mode}
        onSuccess={onSuccess}
        setState={setState}
        state={state}
        userBio="Likes owls"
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

const submit = async (
  firstName: string,
  lastName = '',
  mode: EditUserProfileMode = EditUserProfileMode.NEW_MEMBER_ONBOARDING,
) => {
  const onSuccess = jest.fn(async () => undefined)
  await render(
    <Provider store={configureStore({reducer: () => ({})})}>
      <SnackbarDispatchContext value={jest.fn()}>
        <Host mode={mode} onSuccess={onSuccess} />
      </SnackbarDispatchContext>
    </Provider>,
  )
  await fireEvent.changeText(screen.getByTestId('first-name-input'), firstName)
  await fireEvent.changeText(screen.getByTestId('last-name-input'), lastName)
  await fireEvent.press(screen.getByTestId('next'))
  return onSuccess
}

it('saves what was typed without the blanks around it, and leads on at once', async () => {
  const onSuccess = await submit(' Mia ')
  expect(onSuccess).toHaveBeenCalledTimes(1)
  expect(FirebaseFunctionsCallable).toHaveBeenCalledWith(
    expect.objectContaining({
      payload: expect.objectContaining({
        settings: {bio: 'Likes owls', firstName: 'Mia', fullName: 'Mia', goals: '', lastName: ''},
      }),
    }),
  )
  await act(async () => answerSave())
  expect(screen.getByTestId('next')).toHaveTextContent('POPULATED')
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

describe('before a request to join', () => {
  const request = () => submit(' Mia', '', EditUserProfileMode.EXPRESS_INTEREST)

  it('leads on only when the name is saved', async () => {
    const onSuccess = await request()
    expect(onSuccess).not.toHaveBeenCalled()
    expect(screen.getByTestId('next')).toHaveTextContent('SUBMIT_START')
    await act(async () => answerSave())
    expect(onSuccess).toHaveBeenCalledTimes(1)
  })

  it('stays and tells when saving fails', async () => {
    const onSuccess = await request()
    await act(async () => answerSave(new Error('offline')))
    expect(screen.getByText(/unable to update your settings/)).toBeOnTheScreen()
    expect(screen.getByTestId('next')).toHaveTextContent('SUBMIT_FAILURE')
    expect(onSuccess).not.toHaveBeenCalled()
  })
})
