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

const open = async (actions: readonly UnknownAction[] = []) => {
  const store = configureStore({
    reducer: (state: RootState | undefined, action: UnknownAction) => rootReducer(state, action),
  })
  for (const action of actions) store.dispatch(action)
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
  const update = (action: UnknownAction) => act(async () => void store.dispatch(action))
  return {
    loadAccount: async () => {
      await update(StripeAccountUpdated({account: {id: 'acct'}, accountId: 'acct'}))
      await update(StripePayoutPlacesLoaded({accountId: 'acct', places: {}}))
    },
    loadMapping: (accountId: string) =>
      update(StripeAccountMappingUpdated({accountId, communityId: 'run'})),
  }
}

it('offers to link an account only if the group has none', async () => {
  const {loadAccount, loadMapping} = await open()
  const offer = () => screen.queryByText('Link Your Account')
  expect(offer()).toBeNull()
  await loadMapping('acct')
  expect(offer()).toBeNull()
  await loadAccount()
  expect(screen.getByText(/Verification pending/)).toBeOnTheScreen()
})

it('saves the OAuth secret on press, and shows an error if that fails', async () => {
  const {loadMapping} = await open()
  await loadMapping('')
  expect(mockWrite).not.toHaveBeenCalled()
  mockWrite.mockRejectedValueOnce(new Error('offline'))
  await fireEvent.press(screen.getByText('Link Your Account'))
  expect(await screen.findByText('Something went wrong')).toBeOnTheScreen()
  expect(mockShow).not.toHaveBeenCalled()
  expect(mockClose).toHaveBeenCalledTimes(1)

  await fireEvent.press(screen.getByText('Link Your Account'))
  expect(mockShow).toHaveBeenCalledWith(expect.stringContaining('/express/oauth/authorize?'))
})

it('fetches a new dashboard link on each press', async () => {
  const {loadAccount, loadMapping} = await open()
  await loadMapping('acct')
  await loadAccount()
  mockCall.mockImplementation(async name =>
    name === 'stripe-accountDashboardLink' ? `login ${mockShow.mock.calls.length}` : null,
  )
  const row = screen.getByText(/Verification pending/)
  await fireEvent.press(row)
  await fireEvent.press(row)
  expect(mockShow.mock.calls).toEqual([['login 0'], ['login 1']])
})

it.each([
  ['syncs the account for a leader', true, [['stripe-syncAccount']]],
  ['doesn’t sync the account for a host, who lacks the permission', false, []],
])('%s', async (_, isLeader, calls) => {
  mockIsLeader = isLeader
  await open([StripeAccountMappingUpdated({accountId: 'acct', communityId: 'run'})])
  expect(mockCall.mock.calls).toEqual(calls)
  mockIsLeader = true
})
