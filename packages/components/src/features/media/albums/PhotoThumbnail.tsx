import X from 'lucide-react-native/icons/x'
import type {ReactNode} from 'react'
import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviImage, type ZorviImageProps} from '@/ui/media/ZorviImage'
import {PlayButton} from '../video/PlayButton'
import {PhotoThumbnailMode} from './PhotoThumbnailMode'

type PhotoThumbnailProps = Pick<ZorviImageProps, 'priority' | 'recyclingKey' | 'uri'> & {
  /** Rendered over the photo. */
  children?: ReactNode
  /** Style of a tile without a photo. */
  contentStyle?: StyleProp<ViewStyle>
  mode: PhotoThumbnailMode
  /** The photo's position, for its screen reader label. */
  number: number
  onDeselected?: () => void
  onPress?: () => void
  onSelected?: () => void
  /** Opacity of the dark layer below the children. */
  overlayOpacity?: number
  /** Controlled by the screen, because lists recycle tiles for other photos. */
  selected?: boolean
  style?: StyleProp<ViewStyle>
  testID?: string
  video?: boolean
}

const {ADD, REMOVE} = PhotoThumbnailMode

/** A photo or video in an album. */
export function PhotoThumbnail({
  children,
  contentStyle,
  mode,
  number,
  onDeselected,
  onPress,
  onSelected,
  overlayOpacity = 0,
  priority,
  recyclingKey,
  selected = false,
  style,
  testID,
  uri,
  video = false,
}: PhotoThumbnailProps) {
  const {t} = useTranslation()
  const isSelectable = mode === ADD || mode === REMOVE
  const toggle = selected ? onDeselected : onSelected

  return (
    <FadingPressable
      accessibilityLabel={`${t(video ? 'socialMedia:video' : 'chats:photo')} ${number}`}
      aria-checked={isSelectable ? selected : undefined}
      onPress={isSelectable ? toggle : onPress}
      role={isSelectable ? 'checkbox' : 'button'}
      style={[styles.tile, style]}
      testID={testID}
    >
      {uri ? (
        <ZorviImage
          aspectRatio={1}
          priority={priority}
          recyclingKey={recyclingKey}
          style={styles.picture}
          uri={uri}
        />
      ) : (
        <View style={[styles.picture, styles.empty, contentStyle]} />
      )}
      {video && <PlayButton size={30} />}
      {children && (
        <View style={styles.overlay}>
          <View style={[styles.veil, {opacity: overlayOpacity}]} />
          {children}
        </View>
      )}
      {mode === ADD && <View style={[styles.overlay, selected ? styles.added : styles.notAdded]} />}
      {mode === REMOVE && (
        <View style={styles.overlay}>
          {selected && <View style={[styles.veil, styles.removed]} />}
          <View style={styles.selector}>
            {selected && <X color={NewPalette.white} size={24} />}
          </View>
        </View>
      )}
    </FadingPressable>
  )
}

const styles = StyleSheet.create({
  added: {
    borderColor: NewPalette.primary.base,
    borderRadius: StyleConstants.ROUNDNESS,
    borderWidth: 8,
  },
  empty: {backgroundColor: NewPalette.grey[100]},
  notAdded: {backgroundColor: '#00000033'},
  overlay: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'none',
  },
  picture: {height: '100%', width: '100%'},
  removed: {opacity: 0.66},
  selector: {
    alignItems: 'center',
    backgroundColor: '#00000077',
    borderColor: NewPalette.white,
    borderRadius: 16,
    borderWidth: 2,
    height: 32,
    justifyContent: 'center',
    position: 'absolute',
    right: 8,
    top: 8,
    width: 32,
  },
  tile: {borderRadius: StyleConstants.ROUNDNESS, overflow: 'hidden'},
  veil: {...StyleSheet.absoluteFill, backgroundColor: NewPalette.black},
})
