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

/** By content type; nothing else is fetched. */
const extensions: Readonly<Record<string, string>> = {
  'image/jpeg': '.jpg',
  'image/jpg': '.jpg',
  'image/png': '.png',
  'video/mp4': '.mp4',
}

const toPath = (uri: string) => uri.replace(/^file:\/\//, '')

/**
 * Takes pictures and videos out of the app. What a screen may share is fetched beforehand, under a
 * key of the screen's own; failures reach the caller.
 */
export const useInstagramShare = () => {
  const {FACEBOOK_APP_ID} = useZorviConfig()
  const fetched = useRef(new Map<string, FetchedMedia>())

  const onPrefetchMedia = (key: string, media: MediaRecord) => {
    const extension = extensions[MediaUtils.GetContentType(media)]
    if (!extension) return
    const file = downloadToCache(MediaUtils.GetUrl(media), extension)
    const entry: FetchedMedia = {extension, file, hasFailed: false, media}
    // Whoever waits for the file hears of a failure, and maybe nobody does.
    file.catch(() => {
      entry.hasFailed = true
    })
    fetched.current.set(key, entry)
  }

  /** What could not be fetched beforehand is tried again for whoever needs it now. */
  const findEntry = (key: string) => {
    const entry = fetched.current.get(key)
    if (entry?.hasFailed) onPrefetchMedia(key, entry.media)
    return fetched.current.get(key)
  }

  const findFile = async (key: string, media: MediaRecord) => {
    if (!fetched.current.has(key)) onPrefetchMedia(key, media)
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
      const nothing = {backgroundImage: '', backgroundVideo: '', stickerImage: ''}
      const isLocal = 'imageUri' in source
      const path = isLocal ? toPath(source.imageUri) : await findFile(key, source)
      const field = !isLocal && MediaUtils.IsVideo(source) ? 'backgroundVideo' : 'backgroundImage'
      await shareToStories({...nothing, appId: FACEBOOK_APP_ID, [field]: path})
    },
  }
}
