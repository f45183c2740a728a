import type {ComponentType} from 'react'
import {type ImageStyle, type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import type {MediaRecord} from '@/model/media/mediaRecords'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviImage, type ZorviImageProps} from '@/ui/media/ZorviImage'
import {MediaGridItemOverlay} from './MediaGridItemOverlay'

export type MediaGridItemProps = Pick<
  ZorviImageProps,
  'resizeHeight' | 'resizeQuality' | 'resizeWidth'
> & {
  /** Rendered over the cell; defaults to a play icon on videos. */
  Overlay?: ComponentType<MediaRecord>
  disabled?: boolean
  imageStyle?: StyleProp<ImageStyle>
  index: number
  media: MediaRecord
  onLongPress?: (media: MediaRecord, index: number) => void
  onPress?: (media: MediaRecord, index: number) => void
  resolveMediaUri?: (media: MediaRecord, index: number) => string | undefined
  style?: StyleProp<ViewStyle>
}

export const DefaultMediaUriResolver = (media: MediaRecord) =>
  (media.imageHighRes ?? media.imageMediumRes ?? media.imageLowRes ?? media.imageOriginalRes)?.url

/** A photo or video in a square cell. */
export function MediaGridItem({
  Overlay,
  disabled = false,
  imageStyle,
  index,
  media,
  onLongPress,
  onPress,
  resolveMediaUri = DefaultMediaUriResolver,
  style,
  ...resize
}: MediaGridItemProps) {
  const {t} = useTranslation()
  const uri = resolveMediaUri(media, index)
  const isVideo = !!media.video
  return (
    <FadingPressable
      accessibilityLabel={`${t(isVideo ? 'socialMedia:video' : 'chats:photo')} ${index + 1}`}
      disabled={disabled || !(onPress || onLongPress)}
      onLongPress={onLongPress && (() => onLongPress(media, index))}
      onPress={onPress && (() => onPress(media, index))}
      role="button"
      style={[styles.cell, style]}
    >
      {uri ? (
        <ZorviImage
          {...resize}
          aspectRatio={1}
          recyclingKey={media.photoId}
          style={[styles.picture, imageStyle]}
          uri={uri}
        />
      ) : (
        <View style={[styles.picture, styles.empty]} />
      )}
      {Overlay ? (
        <Overlay {...media} />
      ) : (
        <MediaGridItemOverlay variant={isVideo ? 'playable' : undefined} />
      )}
    </FadingPressable>
  )
}

const styles = StyleSheet.create({
  cell: {aspectRatio: 1, borderRadius: StyleConstants.ROUNDNESS, overflow: 'hidden', width: '100%'},
  empty: {aspectRatio: 1, backgroundColor: NewPalette.grey[990]},
  picture: {width: '100%'},
})
