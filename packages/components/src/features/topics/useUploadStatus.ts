import {useState} from 'react'

/** Whether an image of the form is still uploading. Saving waits for it. */
export const useUploadStatus = () => {
  const [count, setCount] = useState(0)
  const trackUpload = async (upload: Promise<unknown>) => {
    setCount(current => current + 1)
    await upload.catch(() => undefined)
    setCount(current => current - 1)
  }
  return {
    isUploading: count > 0,
    onUploadStart: (_picture: unknown, upload: Promise<unknown>) => void trackUpload(upload),
  }
}
