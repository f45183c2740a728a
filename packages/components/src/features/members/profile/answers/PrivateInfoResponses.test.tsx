/*
 * Tests the private answers block against the real reducer and query client, with the database,
 * connection state and role check replaced. Each test queues results on mockRead, renders through
 * open as a signed-in leader looking at someone else's profile, then checks what appears. The
 * query client is shared by all tests, so its cache is cleared after each one.
 */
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

/**
 * The name has to start with "mock": Jest moves jest.mock calls above the imports and lets their
 * factories refer only to outside variables named this way.
 */
const mockRead = jest.fn<Promise<object | null>, [path: string]>()

jest.mock('@/model/data/database/FirebaseDatabase', () => ({
  FirebaseDatabase: () => ({
    ref: (path: string) => ({
      off: jest.fn(),
      on: jest.fn(),
      // Wraps the queued value in a snapshot with val(), and lets a rejection of mockRead pass
      // through as a failed read.
      once: async () => {
        const value = await mockRead(path)
        return {val: () => value}
      },
    }),
  }),
}))
jest.mock('@/ui/layout/notes/useIsConnected', () => ({useIsConnected: () => true}))
// Grants every permission, so canRead is true although the tests pass isSelf as false.
jest.mock('@/model/roles/useHasRolePermission', () => ({useHasRolePermission: () => true}))

const client = createQueryClient()
const permissionError = Object.assign(new Error('Refused'), {code: 'database/permission-denied'})

beforeAll(() => startTranslations())
// A reset also removes queued one-time results and default results, which would otherwise answer
// reads in the next test.
beforeEach(() => mockRead.mockReset())
afterEach(() => clearQueryCache(client))

/**
 * Renders the block with a fresh store. The group's questions are set before rendering, because
 * without any requested field the block stays empty whatever the read returns.
 */
const open = async (isInGroup: boolean) => {
  const store = configureStore({
    reducer: (state: RootState | undefined, action: UnknownAction) => rootReducer(state, action),
  })
  const setQuestions = (newMemberSettings: NewMemberSettings) =>
    store.dispatch(CommunityProfileLoaded({communityId: 'run', profile: {newMemberSettings}}))
  store.dispatch(SignedInAction('leader'))
  setQuestions({gender: true})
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
  return {
    // Wrapped in act, so that the re-render and the reads it starts are processed before the test
    // goes on.
    setQuestions: (settings: NewMemberSettings) => act(async () => void setQuestions(settings)),
  }
}

it('offers a retry when reading the answers fails', async () => {
  // The first read fails and later ones succeed, so only a retry can bring up "Female".
  mockRead.mockRejectedValueOnce(permissionError).mockResolvedValue({gender: 'female'})
  await open(true)
  const retry = await screen.findByText('Try again')
  // A failed read must not look like an answer left blank.
  expect(screen.queryByText('No response')).toBeNull()
  await fireEvent.press(retry)
  await screen.findByText('Female')
  expect(screen.queryByText('Try again')).toBeNull()
})

it('shows nothing for users outside the group, whose answers the back end refuses to return', async () => {
  mockRead.mockRejectedValue(permissionError)
  await open(false)
  // Lets the rejected read settle first. An empty screen straight after rendering would also fit a
  // read that is still loading.
  await act(async () => undefined)
  expect(mockRead).toHaveBeenCalled()
  expect(screen.toJSON()).toBeNull()
})

it('reloads the answers when the group’s questions change', async () => {
  // The first read returns the gender and later ones the phone number, so the number can appear
  // only if the changed questions cause a second read.
  mockRead
    .mockResolvedValueOnce({gender: 'female'})
    .mockResolvedValue({phoneNumber: '+12025550199'})
  const {setQuestions} = await open(true)
  await screen.findByText('Female')
  await setQuestions({phoneNumber: true})
  expect(await screen.findByText('+12025550199')).toBeTruthy()
})
