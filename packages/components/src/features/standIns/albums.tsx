import type {ReactNode} from 'react'
import {Pressable, type StyleProp, type ViewStyle} from 'react-native'
import {ZorviImage} from '../../ui/media/ZorviImage'

type Rendition = {contentType?: string; url?: string}
export type MediaRecord = {imageLowRes?: Rendition; photoId?: string; video?: Rendition}

const noPhotos: readonly MediaRecord[] = []

/** Waits for the media area: no group has photos yet. */
export const useAlbumPhotos = (_album: {albumId: string}) => noPhotos

export const MediaUtils = {
  GetBestImageMetadata: (media: MediaRecord, _size: number): [url: string] => [
    media.imageLowRes?.url ?? '',
  ],
}

export const PhotoThumbnailMode = {VIEW: 1} as const

/** Waits for the media area: a photo without its mark for videos. */
export function PhotoThumbnail(props: {
  mode: typeof PhotoThumbnailMode.VIEW
  onPress: () => void
  style?: StyleProp<ViewStyle>
  uri: string
  video: boolean
}): ReactNode {
  return (
    <Pressable onPress={props.onPress} role="button" style={[{overflow: 'hidden'}, props.style]}>
      <ZorviImage aspectRatio={1} uri={props.uri} />
    </Pressable>
  )
}
