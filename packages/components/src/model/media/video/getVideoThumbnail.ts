import {withTimeout} from '@/model/time/withTimeout'
import type {MediaMetadata} from '../mediaRecords'
import {captureFirstFrame} from './captureFirstFrame'

/** Kept small, because the thumbnail is sent inside a function call. */
const longestSide = 600

/** Creates a preview image of a video as a data URL. */
export const getVideoThumbnail = async ({
  timeoutMs = 10_000,
  uri,
}: {
  timeoutMs?: number
  uri: string
}): Promise<MediaMetadata> => {
  const {base64, height, width} = await withTimeout(captureFirstFrame(uri, longestSide), timeoutMs)
  return {
    contentType: 'image/jpeg',
    dimensionsHeight: height,
    dimensionsWidth: width,
    url: `data:image/jpeg;base64,${base64}`,
  }
}
