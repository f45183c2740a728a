import {useState} from 'react'
import type {UploadResult} from '@/model/media/upload/uploadRecords'

/** A picture that is still being drawn, or on its way to the storage. */
export type CoverWork = 'generating' | Promise<UploadResult> | null

/** Follows the cover's upload, which is over when it ends, however it does. */
export const useCoverWork = () => {
  const [work, setWork] = useState<CoverWork>(null)
  const follow = (next: CoverWork) => {
    if (!(next instanceof Promise)) {
      setWork(next)
      return
    }
    const upload = next.catch(() => ({success: false as const}))
    setWork(upload)
    void upload.then(() => setWork(current => (current === upload ? null : current)))
  }
  return [work, follow] as const
}
