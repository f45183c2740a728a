import {useState} from 'react'
import type {UploadMetadata, UploadResult} from '@/model/media/upload/uploadRecords'

/** A picture or video that the user hasn't sent yet; it may still be uploading. */
export type PendingMedia = {
  metadata: UploadMetadata
  /** Set when the upload has finished. */
  result?: UploadResult
  upload: Promise<UploadResult>
}

const createPendingMedia = (
  metadata: UploadMetadata,
  upload: Promise<UploadResult>,
): PendingMedia => {
  const pending: PendingMedia = {metadata, upload}
  upload.then(
    result => (pending.result = result),
    () => undefined,
  )
  return pending
}

export const usePendingMedia = () => {
  const [media, setMedia] = useState<readonly PendingMedia[]>([])
  return {
    add: (metadata: UploadMetadata, upload: Promise<UploadResult>) =>
      setMedia(latest => [...latest, createPendingMedia(metadata, upload)]),
    clear: () => setMedia([]),
    media,
    /** Doesn't cancel the upload. */
    remove: (unwanted: PendingMedia) =>
      setMedia(latest => latest.filter(item => item !== unwanted)),
    replace: (metadata: UploadMetadata, upload: Promise<UploadResult>) =>
      setMedia([createPendingMedia(metadata, upload)]),
  }
}
