import {act, fireEvent, render, screen} from '@testing-library/react-native'
import type * as React from 'react'
import type {Ref} from 'react'
import {ScreenInViewContext} from '@/ui/overlays/layers/screenInView'
import {VideoPlayer} from './VideoPlayer'

type Listener = (change: {status: string}) => void
const mockPlayers: {duration: number; listeners: Listener[]; source: string}[] = []
let mockEnterFullscreen = () => {}
const mockExitFullscreen = jest.fn()
jest.mock('expo', () => ({useEventListener: () => {}}))
jest.mock('expo-video', () => {
  const {useImperativeHandle, useState} = jest.requireActual<typeof React>('react')
  return {
    useVideoPlayer: (source: string, setUp: (player: object) => void) =>
      useState(() => {
        const player = {duration: 5, listeners: [] as Listener[], source}
        mockPlayers.push(player)
        setUp({
          ...player,
          addListener: (_: string, listener: Listener) => player.listeners.push(listener),
        })
        return player
      })[0],
    VideoView: ({onFullscreenEnter, ref}: {onFullscreenEnter: () => void; ref: Ref<object>}) => {
      mockEnterFullscreen = onFullscreenEnter
      useImperativeHandle(ref, () => ({exitFullscreen: mockExitFullscreen, nativeRef: {}}))
      return null
    },
  }
})

const report = (status: string) =>
  act(async () => mockPlayers.at(-1)?.listeners.forEach(listener => listener({status})))

it('a video that fails to load can be loaded again', async () => {
  await render(<VideoPlayer context="album" videoUrl="file:///a.mp4" />)
  expect(screen.getByLabelText('Loading')).toBeOnTheScreen()
  await report('error')
  expect(screen.queryByLabelText('Loading')).toBeNull()
  await fireEvent.press(screen.getByRole('button', {name: 'Try again'}))
  expect(screen.getByLabelText('Loading')).toBeOnTheScreen()
  expect(mockPlayers.map(({source}) => source)).toEqual(['file:///a.mp4', 'file:///a.mp4'])
  await report('readyToPlay')
  expect(screen.getByRole('button', {name: 'Play'})).toBeOnTheScreen()
})

it('keeps playing the local file when the upload ends, unless it has failed', async () => {
  const {rerender} = await render(<VideoPlayer context="album" videoUrl="file:///a.mp4" />)
  const playerCount = mockPlayers.length
  const storedUrl = 'https://firebasestorage.googleapis.com/a.mp4'
  await rerender(<VideoPlayer context="album" videoUrl={storedUrl} />)
  expect(mockPlayers).toHaveLength(playerCount)
  await report('error')
  await fireEvent.press(screen.getByRole('button', {name: 'Try again'}))
  expect(mockPlayers.at(-1)?.source).toBe(storedUrl)
})

it('on iOS, leaves full-screen when another screen opens', async () => {
  const createElement = (isInView: boolean) => (
    <ScreenInViewContext value={isInView}>
      <VideoPlayer context="album" videoUrl="file:///a.mp4" />
    </ScreenInViewContext>
  )
  const {rerender} = await render(createElement(true))
  await act(async () => mockEnterFullscreen())
  expect(mockExitFullscreen).not.toHaveBeenCalled()
  await rerender(createElement(false))
  expect(mockExitFullscreen).toHaveBeenCalledTimes(1)
})
