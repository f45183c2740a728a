import {QueryClientProvider} from '@tanstack/react-query'
import {act, renderHook, waitFor} from '@testing-library/react-native'
import type {ReactNode} from 'react'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {FirebaseFunctionsError} from '@/model/data/calls/FirebaseFunctionsError'
import {clearQueryCache, createQueryClient} from '@/model/data/calls/queryClient'
import {useFetchGeneratedAsset} from './useFetchGeneratedAsset'

jest.mock('@/model/data/calls/FirebaseFunctionsCallable')
const call = jest.mocked(FirebaseFunctionsCallable)
const client = createQueryClient()
afterEach(() => clearQueryCache(client))

it('reports an error without retrying, and sends a new request on the next press', async () => {
  const wrapper = ({children}: {children: ReactNode}) => (
    <QueryClientProvider client={client}>{children}</QueryClientProvider>
  )
  const {result} = await renderHook(() => useFetchGeneratedAsset({logContext: 'Chat'}), {wrapper})
  const press = () =>
    act(async () => {
      const request = {eventId: 'run', type: 'CheckInMilestone', variant: 'firstCheckIn'} as const
      await result.current.fetchGeneratedAsset(request).catch(() => undefined)
    })
  call.mockRejectedValueOnce(new FirebaseFunctionsError({code: 'internal'}))
  await press()
  await waitFor(() => expect(result.current.lastGeneratedAssetQuery.error?.code).toBe('internal'))

  call.mockResolvedValueOnce({data: {rawAsset: {base64Str: 'AAAA', contentType: 'image/png'}}})
  await press()
  await waitFor(() => {
    expect(result.current.lastGeneratedAssetUri).toBe('data:image/png;base64,AAAA')
  })
  expect(call).toHaveBeenCalledTimes(2)
})
