import {useState} from 'react'
import type {UploadMetadata, UploadResult} from '@/model/media/upload/uploadRecords'

/** A picture or video that waits for the person to send it; it may still be uploading. */
export type PendingMedia = {
  metadata: UploadMetadata
  /** What the upload came to, once it has. */
  result?: UploadResult
  upload: Promise<UploadResult>
}

const followUpload = (metadata: UploadMetadata, upload: Promise<UploadResult>): PendingMedia => {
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
      setMedia(latest => [...latest, followUpload(metadata, upload)]),
    clear: () => setMedia([]),
    media,
    /** Its upload runs on; nobody will see it. */
    remove: (unwanted: PendingMedia) =>
      setMedia(latest => latest.filter(item => item !== unwanted)),
    replace: (metadata: UploadMetadata, upload: Promise<UploadResult>) =>
      setMedia([followUpload(metadata, upload)]),
  }
}
