import {QueryClient, QueryClientProvider} from '@tanstack/react-query'
import {act, renderHook} from '@testing-library/react-native'
import type {ReactNode} from 'react'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {useMediaAlbumQuery} from './useMediaAlbumQuery'

let mockIsFocused = true
jest.mock('@react-navigation/native', () => ({useIsFocused: () => mockIsFocused}))
jest.mock('@/model/data/calls/FirebaseFunctionsCallable', () => ({
  FirebaseFunctionsCallable: jest.fn(),
}))
beforeEach(() => jest.useFakeTimers())
afterEach(() => jest.useRealTimers())

it('fetches a whole album again only after it has changed, and nothing while it is covered', async () => {
  let photoIds = ['a']
  const requests: string[] = []
  jest.mocked(FirebaseFunctionsCallable).mockImplementation(async ({payload}) => {
    const {limit} = payload as {limit?: number}
    requests.push(limit === undefined ? 'whole' : 'newest')
    const entries = photoIds.slice(0, limit).map(photoId => ({media: {photoId}}))
    return {data: {entries, totalEntryCount: photoIds.length}}
  })
  const client = new QueryClient()
  const wrapper = ({children}: {children: ReactNode}) => (
    <QueryClientProvider client={client}>{children}</QueryClientProvider>
  )
  const {rerender, result} = await renderHook(() => useMediaAlbumQuery({albumId: 'run'}), {wrapper})
  const wait = async () => {
    requests.length = 0
    for (const ms of [20_500, 500]) await act(() => jest.advanceTimersByTimeAsync(ms))
    return requests
  }
  await wait()
  expect(await wait()).toEqual(['newest'])
  photoIds = ['b', 'a']
  expect(await wait()).toEqual(['newest', 'whole'])
  expect(result.current.data?.entries).toHaveLength(2)
  mockIsFocused = false
  await rerender(undefined)
  expect(await wait()).toEqual([])
  client.clear()
})
