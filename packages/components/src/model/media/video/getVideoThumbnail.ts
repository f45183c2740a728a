import {limitAsync} from 'es-toolkit/promise/limitAsync'
import {withTimeout} from '@/model/time/withTimeout'
import type {MediaMetadata} from '../mediaRecords'
import {captureFirstFrame} from './captureFirstFrame'

/** Kept small, because the thumbnail is sent inside a function call. */
const longestSide = 600

/** Limited, so that the timeout doesn't include the time that a video waits for others picked with it. */
const captureWithinTime = limitAsync(
  (uri: string, timeoutMs: number) => withTimeout(captureFirstFrame(uri, longestSide), timeoutMs),
  2,
)

/** Creates a preview image of a video as a data URL. */
export const getVideoThumbnail = async ({
  timeoutMs = 10_000,
  uri,
}: {
  timeoutMs?: number
  uri: string
}): Promise<MediaMetadata> => {
  const {base64, height, width} = await captureWithinTime(uri, timeoutMs)
  return {
    contentType: 'image/jpeg',
    dimensionsHeight: height,
    dimensionsWidth: width,
    url: `data:image/jpeg;base64,${base64}`,
  }
}
