import {act, renderHook} from '@testing-library/react-native'
import {useMarkOverlayOpen} from './openOverlays'
import {useAutoOpen} from './useAutoOpen'

beforeEach(() => jest.useFakeTimers())
afterEach(() => jest.useRealTimers())

it('waits until other overlays are closed, and opens once', async () => {
  const {rerender, result} = await renderHook(
    ({isCovered}: {isCovered: boolean}) => {
      useMarkOverlayOpen(isCovered)
      return useAutoOpen(true, 500)
    },
    {initialProps: {isCovered: false}},
  )
  const pass = (time: number) => act(async () => jest.advanceTimersByTime(time))
  await pass(400)
  await rerender({isCovered: true})
  await pass(5000)
  expect(result.current.isOpen).toBe(false)
  await rerender({isCovered: false})
  await pass(500)
  expect(result.current.isOpen).toBe(true)
  await act(async () => result.current.close())
  await pass(5000)
  expect(result.current.isOpen).toBe(false)
})
