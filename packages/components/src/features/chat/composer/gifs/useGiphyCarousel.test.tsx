import {act, renderHook} from '@testing-library/react-native'
import {Dimensions} from 'react-native'
import {useGiphyCarousel} from './useGiphyCarousel'

it('closes the GIF search when the phone is rotated, also after it is rotated back', async () => {
  const window = Dimensions.get('window')
  const {result} = await renderHook(() => useGiphyCarousel())
  const resize = (width: number) => act(() => Dimensions.set({window: {...window, width}}))
  await act(() => result.current.show(true))
  expect(result.current.giphyVisible).toBe(true)
  await resize(window.width + 1)
  expect(result.current.giphyVisible).toBe(false)
  await resize(window.width)
  expect(result.current.giphyVisible).toBe(false)
})
