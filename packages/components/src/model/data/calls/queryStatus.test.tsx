import {onlineManager, QueryClientProvider, useQuery} from '@tanstack/react-query'
import {act, renderHook, waitFor} from '@testing-library/react-native'
import type {ReactNode} from 'react'
import {isLoadingOrPaused, isSettled} from './queryStatus'
import {createQueryClient} from './queryClient'

afterEach(() => onlineManager.setOnline(true))

it('a query paused offline counts as loading, a disabled one doesn’t', async () => {
  const client = createQueryClient()
  const wrapper = ({children}: {children: ReactNode}) => (
    <QueryClientProvider client={client}>{children}</QueryClientProvider>
  )
  onlineManager.setOnline(false)
  const {result} = await renderHook(
    () => {
      const queryFn = async () => 'answer'
      return {
        asked: isLoadingOrPaused(useQuery({gcTime: Infinity, queryFn, queryKey: ['asked']})),
        idle: isLoadingOrPaused(
          useQuery({enabled: false, gcTime: Infinity, queryFn, queryKey: ['idle']}),
        ),
      }
    },
    {wrapper},
  )
  expect(result.current).toEqual({asked: true, idle: false})
  await act(async () => onlineManager.setOnline(true))
  await waitFor(() => expect(result.current).toEqual({asked: false, idle: false}))
  client.clear()
})

it('a failed query stays settled while it is fetched again', async () => {
  const client = createQueryClient()
  const wrapper = ({children}: {children: ReactNode}) => (
    <QueryClientProvider client={client}>{children}</QueryClientProvider>
  )
  const unanswered = () => new Promise(() => undefined)
  let refuse = () => undefined as void
  const queryFn = jest.fn(unanswered)
  queryFn.mockReturnValueOnce(
    new Promise((_, reject) => {
      refuse = () => reject(new Error('refused'))
    }),
  )
  const {result} = await renderHook(
    () => useQuery({gcTime: Infinity, queryFn, queryKey: ['refused'], retry: false}),
    {wrapper},
  )
  expect(isSettled(result.current)).toBe(false)
  refuse()
  await waitFor(() => expect(result.current.isError).toBe(true))
  await act(async () => void result.current.refetch())
  await waitFor(() => expect(result.current.isPending).toBe(true))
  expect(isSettled(result.current)).toBe(true)
  client.clear()
})
