import {useIsFocused} from '@react-navigation/native'
import {useEffect, useRef} from 'react'
import {randomUuid} from '@/model/device/randomUuid'
import {AllPhotosAlbumId} from '@/model/media/mediaRecords'
import {useAlbumUploader} from './useAlbumUploader'

const pictureTypes = ['image/gif', 'image/jpeg', 'image/jpg', 'image/png']

const isTextField = (target: EventTarget | null) =>
  target instanceof HTMLElement &&
  (target.isContentEditable || target.matches('input, textarea, [contenteditable] *'))

const measure = async (localUri: string) => {
  const picture = new Image()
  picture.src = localUri
  await picture.decode()
  return {height: picture.naturalHeight, width: picture.naturalWidth}
}

/** Publishes a picture that is pasted while the album is in front. */
export const AlbumUploaderForWeb = (): null => {
  const isFocused = useIsFocused()
  const {uploadPictures} = useAlbumUploader()
  const upload = useRef(uploadPictures)
  useEffect(() => {
    upload.current = uploadPictures
  })

  useEffect(() => {
    if (!isFocused) return undefined
    const paste = async ({clipboardData, target}: ClipboardEvent) => {
      const item = [...(clipboardData?.items ?? [])].find(({type}) => pictureTypes.includes(type))
      const file = item?.getAsFile()
      if (!file || isTextField(target)) return
      const localUri = URL.createObjectURL(file)
      const size = await measure(localUri).catch(() => null)
      // What no browser can draw is no picture.
      if (!size) return
      const picture = {...size, contentType: file.type, localUri, photoId: randomUuid()}
      await upload.current(AllPhotosAlbumId, [picture])
    }
    document.addEventListener('paste', paste)
    return () => document.removeEventListener('paste', paste)
  }, [isFocused])
  return null
}
