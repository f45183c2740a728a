import ImagePlus from 'lucide-react-native/icons/image-plus'
import type {ReactNode} from 'react'
import {type DimensionValue, StyleSheet, View} from 'react-native'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {Spinner} from '@/ui/buttons/Spinner'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviImage} from '@/ui/media/ZorviImage'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

export type PictureFrameProps = {
  /** Width divided by height. */
  aspectRatio?: number
  /** Shown below the icon of an empty frame. */
  callToAction?: ReactNode
  callToActionVisible?: boolean
  cropShape?: 'circle' | 'square'
  iconSize?: number
  imageUri?: string
  loadingLabel?: string
  onCancel?: () => void
  showEditButton?: boolean
}

/** A form's picture, a placeholder for adding one, or the upload state. */
export function PictureFrame({
  aspectRatio = 1,
  callToAction,
  callToActionVisible = false,
  cropShape,
  iconSize = 40,
  imageUri,
  isUploading,
  loadingLabel,
  onCancel,
  onEdit,
  showEditButton = false,
}: PictureFrameProps & {
  isUploading: boolean
  onEdit: () => void
}) {
  const {t} = useTranslation()
  const isRound = cropShape === 'circle'
  const shape = {borderRadius: isRound ? 9999 : StyleConstants.ROUNDNESS}
  // A circle's edge lies further inside than a square's corner.
  const inset: DimensionValue = isRound ? '6%' : StyleConstants.SPACING
  const corner = [styles.corner, {bottom: inset, right: inset}]

  const callToActionContent =
    callToAction && typeof callToAction !== 'string' ? (
      callToAction
    ) : (
      <ZorviTypography align="center" color={NewPalette.grey[500]}>
        {callToAction || t('shared:addPhoto')}
      </ZorviTypography>
    )

  if (imageUri && !isUploading) {
    return (
      <View style={[styles.slot, {aspectRatio}]}>
        <ZorviImage
          resizeHeight={imageSize}
          resizeWidth={imageSize}
          style={[StyleSheet.absoluteFill, shape]}
          uri={imageUri}
        />
        {onCancel && <CancelButton onPress={onCancel} style={corner} />}
        {showEditButton && (
          <View style={corner}>
            <NewZorviButton label={t('shared:edit')} onPress={onEdit} size="small" />
          </View>
        )}
      </View>
    )
  }
  return (
    <View
      style={[styles.slot, styles.frame, shape, isUploading && styles.busyFrame, {aspectRatio}]}
    >
      {isUploading ? (
        <>
          <Spinner color={NewPalette.grey[500]} size={iconSize} />
          {loadingLabel ? (
            <ZorviTypography align="center" color={NewPalette.grey[500]}>
              {loadingLabel}
            </ZorviTypography>
          ) : null}
        </>
      ) : (
        <>
          <ImagePlus color={NewPalette.grey[500]} size={iconSize} />
          {callToActionVisible && callToActionContent}
        </>
      )}
      {onCancel && <CancelButton onPress={onCancel} style={corner} />}
    </View>
  )
}

function CancelButton({onPress, style}: {onPress: () => void; style: object}) {
  const {t} = useTranslation()
  return (
    <View style={style}>
      <NewZorviButton label={t('shared:cancel')} onPress={onPress} size="large" />
    </View>
  )
}

/** Sharp at full width on high-density screens. */
const imageSize = 1000

const styles = StyleSheet.create({
  busyFrame: {
    backgroundColor: NewPalette.grey[100],
    borderColor: NewPalette.grey[100],
    borderStyle: 'solid',
  },
  corner: {position: 'absolute'},
  frame: {
    alignItems: 'center',
    borderColor: NewPalette.grey[200],
    borderStyle: 'dashed',
    borderWidth: 1,
    gap: StyleConstants.SPACING / 2,
    justifyContent: 'center',
  },
  slot: {overflow: 'hidden', width: '100%'},
})
