import {useState} from 'react'
import type {UploadMetadata, UploadResult} from '../media/upload/uploadRecords'

/** A picture or video that waits for the person to send it; it may still be uploading. */
export type PendingMedia = {
  isUploaded: () => boolean
  metadata: UploadMetadata
  upload: Promise<UploadResult>
}

const followUpload = (metadata: UploadMetadata, upload: Promise<UploadResult>): PendingMedia => {
  let isUploaded = false
  upload.then(
    () => (isUploaded = true),
    () => undefined,
  )
  return {isUploaded: () => isUploaded, metadata, upload}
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
