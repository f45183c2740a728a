import User from 'lucide-react-native/icons/user'
import type {ReactNode} from 'react'
import {StyleSheet, View, type ViewStyle} from 'react-native'
import {NewPalette} from '../../ui/look/palette'
import {StyleConstants} from '../../ui/look/styleConstants'
import {ZorviImage} from '../../ui/media/ZorviImage'

export type UploadResult = {downloadUrl?: string; mediaId: string; success: boolean}

type EditableImageProps = {
  aspectRatio?: number
  callToAction?: string
  callToActionVisible?: boolean
  children?: ReactNode
  cropShape?: 'circle' | 'square'
  iconSize?: number
  imageUri?: string
  onRemove?: () => void
  onUploadComplete?: (picture: string, result: UploadResult) => void
  onUploadStart?: (picture: string) => void
  storagePath: string
  width?: ViewStyle['width']
}

/** Waits for the media area: the picture shows, and can't be changed yet. */
export function EditableImage({
  aspectRatio = 1,
  children,
  cropShape = 'square',
  imageUri,
  width = '100%',
}: EditableImageProps) {
  const picture = imageUri ? (
    <ZorviImage style={styles.picture} uri={imageUri} />
  ) : (
    <User color={NewPalette.grey[500]} size={64} />
  )
  return (
    <View style={[styles.slot, cropShape === 'circle' && styles.circle, {aspectRatio, width}]}>
      {children ?? picture}
    </View>
  )
}

const styles = StyleSheet.create({
  circle: {borderRadius: 9999},
  picture: {height: '100%', width: '100%'},
  slot: {
    alignItems: 'center',
    backgroundColor: NewPalette.grey[100],
    borderRadius: StyleConstants.ROUNDNESS,
    justifyContent: 'center',
    overflow: 'hidden',
  },
})
