import {useRef} from 'react'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {downloadToCache} from '@/model/media/files/cacheFiles'
import {savePhoto} from '@/model/media/files/savePhoto'
import type {MediaRecord} from '@/model/media/mediaRecords'
import {MediaUtils} from '@/model/media/MediaUtils'
import {shareToStories} from './shareToStories'

type LocalImage = {imageUri: string; type: 'localUri'}

type FetchedMedia = {
  extension: string
  file: Promise<string>
  hasFailed: boolean
  media: MediaRecord
}

/** File extensions of the supported content types. */
const extensions: Readonly<Record<string, string>> = {
  'image/jpeg': '.jpg',
  'image/jpg': '.jpg',
  'image/png': '.png',
  'video/mp4': '.mp4',
}

const toPath = (uri: string) => uri.replace(/^file:\/\//, '')

/**
 * Shares media to Instagram Stories or saves it on the device. Screens can prefetch media under a
 * key of their own. Errors reject, for the caller to handle.
 */
export const useInstagramShare = () => {
  const {FACEBOOK_APP_ID} = useZorviConfig()
  const prefetched = useRef(new Map<string, FetchedMedia>())

  const onPrefetchMedia = (key: string, media: MediaRecord) => {
    const extension = extensions[MediaUtils.GetContentType(media)]
    if (!extension) return
    const file = downloadToCache(MediaUtils.GetUrl(media), extension)
    const entry: FetchedMedia = {extension, file, hasFailed: false, media}
    // Prevents an unhandled rejection if nobody awaits the file; a caller that does still gets the error.
    file.catch(() => {
      entry.hasFailed = true
    })
    prefetched.current.set(key, entry)
  }

  /** Returns the prefetched entry, and restarts its download if it failed. */
  const findEntry = (key: string) => {
    const entry = prefetched.current.get(key)
    if (entry?.hasFailed) onPrefetchMedia(key, entry.media)
    return prefetched.current.get(key)
  }

  const findFile = async (key: string, media: MediaRecord) => {
    if (!prefetched.current.has(key)) onPrefetchMedia(key, media)
    const uri = await findEntry(key)?.file
    if (!uri) throw new Error('empty response')
    return toPath(uri)
  }

  return {
    onDownload: async (key: string) => {
      const entry = findEntry(key)
      if (entry) await savePhoto(await entry.file, entry.extension)
    },
    onPrefetchMedia,
    onShareInstagramStory: async (key: string, source: LocalImage | MediaRecord) => {
      const emptyContent = {backgroundImage: '', backgroundVideo: '', stickerImage: ''}
      const isLocal = 'imageUri' in source
      const path = isLocal ? toPath(source.imageUri) : await findFile(key, source)
      const field = !isLocal && MediaUtils.IsVideo(source) ? 'backgroundVideo' : 'backgroundImage'
      await shareToStories({...emptyContent, appId: FACEBOOK_APP_ID, [field]: path})
    },
  }
}
