import {useIsFocused} from '@react-navigation/native'
import {useEffect, useRef} from 'react'
import {randomUuid} from '@/model/device/randomUuid'
import {AllPhotosAlbumId} from '@/model/media/mediaRecords'
import {useAlbumUploader} from './useAlbumUploader'

const pictureTypes = ['image/gif', 'image/jpeg', 'image/jpg', 'image/png']

const isTextField = (target: EventTarget | null) =>
  target instanceof HTMLElement &&
  (target.isContentEditable || target.matches('input, textarea, [contenteditable] *'))

const readImageSize = async (localUri: string) => {
  const picture = new Image()
  picture.src = localUri
  await picture.decode()
  return {height: picture.naturalHeight, width: picture.naturalWidth}
}

/** Uploads an image that the user pastes while the album is focused. */
export const AlbumUploaderForWeb = (): null => {
  const isFocused = useIsFocused()
  const {uploadPictures} = useAlbumUploader()
  const upload = useRef(uploadPictures)
  useEffect(() => {
    upload.current = uploadPictures
  })

  useEffect(() => {
    if (!isFocused) return undefined
    const handlePaste = async ({clipboardData, target}: ClipboardEvent) => {
      const item = [...(clipboardData?.items ?? [])].find(({type}) => pictureTypes.includes(type))
      const file = item?.getAsFile()
      if (!file || isTextField(target)) return
      const localUri = URL.createObjectURL(file)
      const size = await readImageSize(localUri).catch(() => null)
      // Ignores files that the browser can't decode as an image.
      if (!size) return
      const picture = {...size, contentType: file.type, localUri, photoId: randomUuid()}
      await upload.current(AllPhotosAlbumId, [picture])
    }
    document.addEventListener('paste', handlePaste)
    return () => document.removeEventListener('paste', handlePaste)
  }, [isFocused])
  return null
}
