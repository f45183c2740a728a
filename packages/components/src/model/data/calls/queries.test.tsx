import {QueryClientProvider} from '@tanstack/react-query'
import {act, renderHook, waitFor} from '@testing-library/react-native'
import {createStore, Provider} from 'jotai'
import type {ReactNode} from 'react'
import {
  NewestCodeVersionAvailable,
  ShowAppUpgradeModalAtom,
} from '@/model/device/upgradePromptAtoms'
import {useMinCodeVersion} from '@/model/device/useMinCodeVersion'
import {useCommunityStateQuery} from '@/model/groups/useCommunityStateQuery'
import {FirebaseFunctionsCallable} from './FirebaseFunctionsCallable'
import {FirebaseFunctionsError} from './FirebaseFunctionsError'
import {clearQueryCache, createQueryClient} from './queryClient'

jest.mock('./FirebaseFunctionsCallable')
const call = jest.mocked(FirebaseFunctionsCallable)

describe("a group's state", () => {
  const client = createQueryClient()
  const wrapper = ({children}: {children: ReactNode}) => (
    <QueryClientProvider client={client}>{children}</QueryClientProvider>
  )
  const open = (communityId: string, enabled?: boolean) =>
    renderHook(() => useCommunityStateQuery({communityId, enabled}), {wrapper})

  beforeEach(() => call.mockReset())
  afterEach(() => clearQueryCache(client))

  it('is fetched once for several components, and not shown to the next user', async () => {
    call.mockResolvedValue({data: {userRoleIds: ['lead']}})
    const first = await open('run')
    await waitFor(() => expect(first.result.current.data).toEqual({userRoleIds: ['lead']}))
    const second = await open('run')
    expect(second.result.current.data).toEqual({userRoleIds: ['lead']})
    expect(call).toHaveBeenCalledTimes(1)
    await first.unmount()
    await second.unmount()

    clearQueryCache(client)
    call.mockResolvedValue({data: undefined})
    const next = await open('run')
    expect(next.result.current.data ?? null).toBeNull()
    await waitFor(() => expect(next.result.current.data).toBeNull())
  })

  it.each([
    ['without a group', '', true],
    ['while disabled', 'run', false],
  ])('is not fetched %s', async (_, communityId, enabled) => {
    const {result} = await open(communityId, enabled)
    expect(result.current.fetchStatus).toBe('idle')
    expect(call).not.toHaveBeenCalled()
  })
})

it.each([
  ['fails without a retry if the back end refuses it', 'permission-denied', 1],
  ['is retried if the back end is unavailable', 'unavailable', 4],
])('a query %s', async (_, code, calls) => {
  const client = createQueryClient()
  const queryFn = jest.fn().mockRejectedValue(new FirebaseFunctionsError({code}))
  const fetching = client.fetchQuery({
    queryFn,
    queryKey: [code],
    retry: client.getDefaultOptions().queries?.retry,
    retryDelay: 1,
  })
  await expect(fetching).rejects.toMatchObject({code})
  expect(queryFn).toHaveBeenCalledTimes(calls)
})

it('opens the upgrade prompt at most every five minutes, but always after a tap', async () => {
  const clock = jest.spyOn(Date, 'now').mockReturnValue(10_000_000)
  const atoms = createStore()
  const {result} = await renderHook(() => useMinCodeVersion(), {
    wrapper: ({children}) => <Provider store={atoms}>{children}</Provider>,
  })
  const check = result.current
  await act(async () => {
    expect([check(undefined), check(0), check(108, true)]).toEqual([false, false, false])
    expect(atoms.get(ShowAppUpgradeModalAtom)).toBe(false)
    expect(check(109)).toBe(true)
    expect(atoms.get(ShowAppUpgradeModalAtom)).toBe(true)
    clock.mockReturnValue(10_000_000 + 5 * 60_000 - 1)
    expect([check(110), check(111, true)]).toEqual([false, true])
    clock.mockReturnValue(10_000_000 + 10 * 60_000)
    expect(check(112)).toBe(true)
  })
  expect(atoms.get(NewestCodeVersionAvailable)).toBe(112)
  clock.mockRestore()
})
