import {configureStore, type UnknownAction} from '@reduxjs/toolkit'
import {act, fireEvent, render, screen} from '@testing-library/react-native'
import {PaperProvider} from 'react-native-paper'
import {SafeAreaProvider} from 'react-native-safe-area-context'
import {Provider} from 'react-redux'
import {
  StripeAccountMappingUpdated,
  StripeAccountUpdated,
  StripePayoutPlacesLoaded,
} from '@/model/payments/stripeActions'
import {rootReducer} from '@/model/root/rootReducer'
import type {RootState} from '@/model/store/RootState'
import {SnackbarProvider} from '@/ui/overlays/snackbar/SnackbarProvider'
import {LinkedBankAccount} from './LinkedBankAccount'

const mockCall = jest.fn(async (_name: string): Promise<unknown> => null)
jest.mock('@/model/data/calls/FirebaseFunctions', () => ({
  ...jest.requireActual<object>('@/model/data/calls/FirebaseFunctions'),
  FirebaseFunctions: () => ({
    httpsCallable: (name: string) => async () => ({data: await mockCall(name)}),
  }),
}))
let mockIsLeader = true
jest.mock('@/model/roles/useHasRolePermission', () => ({
  useHasRolePermission: () => mockIsLeader,
}))
jest.mock('@/model/data/database/attachListener', () => ({attachListener: jest.fn()}))
const mockWrite = jest.fn(async (): Promise<void> => undefined)
jest.mock('@/model/data/database/writeWhileConnected', () => ({
  writeWhileConnected: () => mockWrite(),
}))
const mockShow = jest.fn()
const mockClose = jest.fn()
jest.mock('@/model/navigation/reserveWindow', () => ({
  reserveWindow: () => ({close: mockClose, show: mockShow}),
}))

const metrics = {
  frame: {height: 800, width: 400, x: 0, y: 0},
  insets: {bottom: 0, left: 0, right: 0, top: 0},
}
beforeEach(() => jest.clearAllMocks())

const open = async (known: readonly UnknownAction[] = []) => {
  const store = configureStore({
    reducer: (state: RootState | undefined, action: UnknownAction) => rootReducer(state, action),
  })
  for (const action of known) store.dispatch(action)
  await render(
    <Provider store={store}>
      <SafeAreaProvider initialMetrics={metrics}>
        <PaperProvider>
          <SnackbarProvider>
            <LinkedBankAccount communityId="run" />
          </SnackbarProvider>
        </PaperProvider>
      </SafeAreaProvider>
    </Provider>,
  )
  const hear = (action: UnknownAction) => act(async () => void store.dispatch(action))
  return {
    hearAccount: async () => {
      await hear(StripeAccountUpdated({account: {id: 'acct'}, accountId: 'acct'}))
      await hear(StripePayoutPlacesLoaded({accountId: 'acct', places: {}}))
    },
    hearMapping: (accountId: string) =>
      hear(StripeAccountMappingUpdated({accountId, communityId: 'run'})),
  }
}

it('offers to link an account only to a group that has none', async () => {
  const {hearAccount, hearMapping} = await open()
  const offer = () => screen.queryByText('Link Your Account')
  expect(offer()).toBeNull()
  await hearMapping('acct')
  expect(offer()).toBeNull()
  await hearAccount()
  expect(screen.getByText(/Verification pending/)).toBeOnTheScreen()
})

it('announces the link with the press, and tells when that fails', async () => {
  const {hearMapping} = await open()
  await hearMapping('')
  expect(mockWrite).not.toHaveBeenCalled()
  mockWrite.mockRejectedValueOnce(new Error('offline'))
  await fireEvent.press(screen.getByText('Link Your Account'))
  expect(await screen.findByText('Something went wrong')).toBeOnTheScreen()
  expect(mockShow).not.toHaveBeenCalled()
  expect(mockClose).toHaveBeenCalledTimes(1)

  await fireEvent.press(screen.getByText('Link Your Account'))
  expect(mockShow).toHaveBeenCalledWith(expect.stringContaining('/express/oauth/authorize?'))
})

it('asks for a new dashboard link at each press', async () => {
  const {hearAccount, hearMapping} = await open()
  await hearMapping('acct')
  await hearAccount()
  mockCall.mockImplementation(async name =>
    name === 'stripe-accountDashboardLink' ? `login ${mockShow.mock.calls.length}` : null,
  )
  const row = screen.getByText(/Verification pending/)
  await fireEvent.press(row)
  await fireEvent.press(row)
  expect(mockShow.mock.calls).toEqual([['login 0'], ['login 1']])
})

it.each([
  ['a leader', true, [['stripe-syncAccount']]],
  ['a host, who would be refused', false, []],
])('asks the provider for news, or doesn’t: %s', async (_, isLeader, calls) => {
  mockIsLeader = isLeader
  await open([StripeAccountMappingUpdated({accountId: 'acct', communityId: 'run'})])
  expect(mockCall.mock.calls).toEqual(calls)
  mockIsLeader = true
})
