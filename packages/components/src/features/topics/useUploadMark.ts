import {useState} from 'react'

/** Whether a form's picture is on its way, until it has arrived or failed: a save waits for it. */
export const useUploadMark = () => {
  const [count, setCount] = useState(0)
  const follow = async (upload: Promise<unknown>) => {
    setCount(current => current + 1)
    await upload.catch(() => undefined)
    setCount(current => current - 1)
  }
  return {
    isUploading: count > 0,
    onUploadStart: (_picture: unknown, upload: Promise<unknown>) => void follow(upload),
  }
}
