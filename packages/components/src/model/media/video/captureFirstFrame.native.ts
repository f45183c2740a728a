import {ImageManipulator, SaveFormat} from 'expo-image-manipulator'
import {createVideoPlayer, type VideoPlayer} from 'expo-video'
import {Platform} from 'react-native'

export type VideoFrame = {base64: string; height: number; width: number}

/** On iOS, a new player has no thumbnails until it reports its video. */
const waitForVideo = (player: VideoPlayer) =>
  new Promise<void>(resolve => {
    player.addListener('sourceChange', () => resolve())
  })

/** Captures the first frame of a video as a JPEG. `side` is the maximum width and height in pixels. */
export const captureFirstFrame = async (uri: string, side: number): Promise<VideoFrame> => {
  const player = createVideoPlayer(uri)
  // On Android, a player loads its video even if only the frame is needed.
  player.bufferOptions = {maxBufferBytes: 2 ** 20}
  try {
    if (Platform.OS === 'ios') await waitForVideo(player)
    const [picture] = await player.generateThumbnailsAsync(0, {maxHeight: side, maxWidth: side})
    if (!picture) throw new Error('The video has no picture')
    const image = await ImageManipulator.manipulate(picture).renderAsync()
    const options = {base64: true, compress: 0.75, format: SaveFormat.JPEG}
    const {base64 = '', height, width} = await image.saveAsync(options)
    return {base64, height, width}
  } finally {
    player.release()
  }
}
