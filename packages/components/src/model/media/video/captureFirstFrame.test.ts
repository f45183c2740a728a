import {captureFirstFrame} from './captureFirstFrame.native'

jest.mock('react-native', () => ({Platform: {OS: 'ios'}}))
/** Like on iOS, the player loads its video after it was created, and has no thumbnails until then. */
jest.mock('expo-video', () => ({
  createVideoPlayer: () => {
    let hasVideo = false
    return {
      addListener: (_: 'sourceChange', listener: () => void) =>
        setTimeout(() => {
          hasVideo = true
          listener()
        }),
      generateThumbnailsAsync: async () => (hasVideo ? ['thumbnail'] : []),
      release: () => {},
      replaceAsync: async () => {},
    }
  },
}))
jest.mock('expo-image-manipulator', () => ({
  ImageManipulator: {
    manipulate: () => ({
      renderAsync: async () => ({saveAsync: async () => ({base64: 'AAAA', height: 9, width: 16})}),
    }),
  },
  SaveFormat: {},
}))

it('waits on iOS until the player has the video', async () => {
  const frame = {base64: 'AAAA', height: 9, width: 16}
  expect(await captureFirstFrame('file:///video.mp4', 600)).toEqual(frame)
})
