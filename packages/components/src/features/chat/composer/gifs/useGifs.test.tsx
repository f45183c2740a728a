import {QueryClientProvider} from '@tanstack/react-query'
import {act, renderHook} from '@testing-library/react-native'
import type {ReactNode} from 'react'
import {createQueryClient} from '@/model/data/calls/queryClient'
import {useGifs} from './useGifs'

it('keeps the previous GIFs while GIPHY refuses a search, and tries again', async () => {
  jest.useFakeTimers()
  const respond = (status: number, ids: string[]) =>
    Response.json({data: ids.map(id => ({id}))}, {status})
  const request = jest.spyOn(globalThis, 'fetch').mockResolvedValueOnce(respond(200, ['sun']))
  const client = createQueryClient()
  const {rerender, result} = await renderHook(({search}: {search: string}) => useGifs(search), {
    initialProps: {search: ''},
    wrapper: ({children}: {children: ReactNode}) => (
      <QueryClientProvider client={client}>{children}</QueryClientProvider>
    ),
  })
  const wait = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms))
  await wait(10)
  request.mockImplementation(async () => respond(429, []))
  await rerender({search: 'run'})
  await wait(60_000)
  expect(result.current).toMatchObject({gifs: [{id: 'sun'}], hasFoundNothing: false})
  request.mockImplementation(async () => respond(200, []))
  await wait(60_000)
  expect(result.current).toMatchObject({gifs: [], hasFoundNothing: true})
  client.clear()
})
