import {useState} from 'react'
import type {UploadResult} from '@/model/media/upload/uploadRecords'

/** A cover that is still being generated or uploaded; null if there is none. */
export type PendingCover = 'generating' | Promise<UploadResult> | null

/** Tracks the pending cover and clears it when its upload has succeeded or failed. */
export const usePendingCover = () => {
  const [pendingCover, setPendingCover] = useState<PendingCover>(null)
  const trackCover = (next: PendingCover) => {
    if (!(next instanceof Promise)) {
      setPendingCover(next)
      return
    }
    const upload = next.catch(() => ({success: false as const}))
    setPendingCover(upload)
    void upload.then(() => setPendingCover(current => (current === upload ? null : current)))
  }
  return [pendingCover, trackCover] as const
}
