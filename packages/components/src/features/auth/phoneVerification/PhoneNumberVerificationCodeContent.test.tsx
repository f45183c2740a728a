import {combineReducers, configureStore} from '@reduxjs/toolkit'
import {QueryClientProvider} from '@tanstack/react-query'
import {render, waitFor} from '@testing-library/react-native'
import {Provider} from 'react-redux'
import {selectAuthPhoneNumber} from '@/model/auth/authSelectors'
import {AppPhoneVerificationAdapter} from '@/model/auth/phoneVerification/AppPhoneVerificationAdapter'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {createQueryClient} from '@/model/data/calls/queryClient'
import {linkWithCredential, type User, type UserCredential} from '@/model/data/firebaseClients'
import {sharedRootReducerConfig} from '@/model/root/rootReducer'
import {PhoneNumberVerificationCodeContent} from './PhoneNumberVerificationCodeContent'

const user = {phoneNumber: '', providerData: [], uid: 'ada'} as unknown as User

jest.mock('@/model/data/calls/FirebaseFunctionsCallable')
jest.mocked(FirebaseFunctionsCallable).mockResolvedValue({data: null})
jest.mock('@/model/data/firebaseClients', () => ({
  ...jest.requireActual<object>('@/model/data/firebaseClients'),
  currentUser: () => user,
  startPhoneVerification: (_: string, onChange: (change: object) => void) =>
    onChange({error: null, state: 'verified', verificationId: null}),
  autoVerifiedPhoneCredential: () => 'proof',
  linkWithCredential: jest.fn(),
}))

it('links a phone number that was verified without an SMS', async () => {
  jest.mocked(linkWithCredential).mockResolvedValue({
    user: {...user, phoneNumber: '+12025550101'},
  } as UserCredential)
  const store = configureStore({reducer: combineReducers(sharedRootReducerConfig())})
  const onSuccess = jest.fn()
  const {verificationId} = await AppPhoneVerificationAdapter.generateVerificationId('+12025550101')
  await render(
    <QueryClientProvider client={createQueryClient()}>
      <Provider store={store}>
        <PhoneNumberVerificationCodeContent
          context="test"
          onSuccess={onSuccess}
          phoneNumber="2025550101"
          verificationAdapter={AppPhoneVerificationAdapter}
          verificationId={verificationId}
        />
      </Provider>
    </QueryClientProvider>,
  )
  await waitFor(() => expect(onSuccess).toHaveBeenCalledTimes(1))
  expect(linkWithCredential).toHaveBeenCalledWith(user, 'proof')
  expect(selectAuthPhoneNumber(store.getState())).toBe('+12025550101')
})

it('rejects a verification id from another user’s request', async () => {
  jest.mocked(linkWithCredential).mockClear()
  const attempt = {code: '827078', verificationId: 'of-somebody-else'}
  await expect(AppPhoneVerificationAdapter.verifyCode(attempt)).rejects.toThrow('not requested')
  expect(linkWithCredential).not.toHaveBeenCalled()
})
