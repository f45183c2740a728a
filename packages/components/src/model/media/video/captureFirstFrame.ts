export type VideoFrame = {base64: string; height: number; width: number}

const waitForEvent = (video: HTMLVideoElement, event: 'loadeddata' | 'seeked') =>
  new Promise<void>((resolve, reject) => {
    video.addEventListener(event, () => resolve(), {once: true})
    video.addEventListener('error', () => reject(video.error ?? new Error('No video')), {
      once: true,
    })
  })

/** Captures the first frame of a video as a JPEG. `side` is the maximum width and height in pixels. */
export const captureFirstFrame = async (uri: string, side: number): Promise<VideoFrame> => {
  const video = document.createElement('video')
  video.muted = true
  const isLoaded = waitForEvent(video, 'loadeddata')
  video.src = uri
  await isLoaded
  // Some browsers draw an empty frame before the first seek.
  const hasSeeked = waitForEvent(video, 'seeked')
  video.currentTime = 0.01
  await hasSeeked
  const scale = Math.min(1, side / Math.max(video.videoHeight, video.videoWidth, 1))
  const canvas = document.createElement('canvas')
  canvas.height = Math.round(video.videoHeight * scale)
  canvas.width = Math.round(video.videoWidth * scale)
  canvas.getContext('2d')?.drawImage(video, 0, 0, canvas.width, canvas.height)
  const base64 = canvas.toDataURL('image/jpeg', 0.75).split(',')[1] ?? ''
  return {base64, height: canvas.height, width: canvas.width}
}
