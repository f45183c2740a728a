import {configureStore, type UnknownAction} from '@reduxjs/toolkit'
import {QueryClientProvider} from '@tanstack/react-query'
import {act, fireEvent, render, screen} from '@testing-library/react-native'
import {Provider} from 'react-redux'
import {SignedInAction} from '@/model/auth/authActions'
import {clearQueryCache, createQueryClient} from '@/model/data/calls/queryClient'
import {CommunityProfileLoaded} from '@/model/groups/groupsActions'
import type {NewMemberSettings} from '@/model/groups/profile/communityProfileRecord'
import {partialNavigation, ZorviNavigationProvider} from '@/model/navigation/useZorviNavigation'
import {rootReducer} from '@/model/root/rootReducer'
import type {RootState} from '@/model/store/RootState'
import {startTranslations} from '@/translations/startTranslations'
import {PrivateInfoResponses} from './PrivateInfoResponses'

const mockRead = jest.fn<Promise<object | null>, [path: string]>()

jest.mock('@/model/data/database/FirebaseDatabase', () => ({
  FirebaseDatabase: () => ({
    ref: (path: string) => ({
      off: jest.fn(),
      on: jest.fn(),
      once: async () => {
        const value = await mockRead(path)
        return {val: () => value}
      },
    }),
  }),
}))
jest.mock('@/ui/layout/notes/useIsConnected', () => ({useIsConnected: () => true}))
jest.mock('@/model/roles/useHasRolePermission', () => ({useHasRolePermission: () => true}))

const client = createQueryClient()
const refusal = Object.assign(new Error('Refused'), {code: 'database/permission-denied'})

beforeAll(() => startTranslations())
beforeEach(() => mockRead.mockReset())
afterEach(() => clearQueryCache(client))

const open = async (isInGroup: boolean) => {
  const store = configureStore({
    reducer: (state: RootState | undefined, action: UnknownAction) => rootReducer(state, action),
  })
  const ask = (newMemberSettings: NewMemberSettings) =>
    store.dispatch(CommunityProfileLoaded({communityId: 'run', profile: {newMemberSettings}}))
  store.dispatch(SignedInAction('leader'))
  ask({gender: true})
  await render(
    <QueryClientProvider client={client}>
      <Provider store={store}>
        <ZorviNavigationProvider value={partialNavigation({})}>
          <PrivateInfoResponses
            communityId="run"
            isInGroup={isInGroup}
            isSelf={false}
            userId="ute"
          />
        </ZorviNavigationProvider>
      </Provider>
    </QueryClientProvider>,
  )
  return {ask: (settings: NewMemberSettings) => act(async () => void ask(settings))}
}

it('offers another try when the answers can’t be read', async () => {
  mockRead.mockRejectedValueOnce(refusal).mockResolvedValue({gender: 'female'})
  await open(true)
  const retry = await screen.findByText('Try again')
  expect(screen.queryByText('No response')).toBeNull()
  await fireEvent.press(retry)
  await screen.findByText('Female')
  expect(screen.queryByText('Try again')).toBeNull()
})

it('shows nothing for people outside the group, whose answers are always refused', async () => {
  mockRead.mockRejectedValue(refusal)
  await open(false)
  await act(async () => undefined)
  expect(mockRead).toHaveBeenCalled()
  expect(screen.toJSON()).toBeNull()
})

it('reads the answers again when the group asks another question', async () => {
  mockRead
    .mockResolvedValueOnce({gender: 'female'})
    .mockResolvedValue({phoneNumber: '+12025550199'})
  const {ask} = await open(true)
  await screen.findByText('Female')
  await ask({phoneNumber: true})
  expect(await screen.findByText('+12025550199')).toBeTruthy()
})
