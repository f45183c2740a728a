import {useState} from 'react'
import Cropper from 'react-easy-crop'
import {StyleSheet, View} from 'react-native'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {NativeModal} from '@/ui/overlays/NativeModal'
import {TestId} from '@/ui/testIds/TestId'
import {type CropArea, CropImage} from './CropImage'

type CroppedPicture = {contentType: string; height: number; uri: string; width: number}

type WebPhotoCropperProps = {
  aspectRatio: number
  contentType: string
  cropShape?: 'circle' | 'square'
  onCrop: (picture: CroppedPicture) => void
  onDismiss: () => void
  onError: () => void
  uri: string
}

const center = {x: 0, y: 0}

/** Lets the user crop a picture for a form. */
export function WebPhotoCropper({
  aspectRatio,
  contentType,
  cropShape,
  onCrop,
  onDismiss,
  onError,
  uri,
}: WebPhotoCropperProps) {
  const logger = useLoggingService()
  const {t} = useTranslation()
  const [area, setArea] = useState<CropArea>()
  const [position, setPosition] = useState(center)
  const [zoom, setZoom] = useState(1)

  const save = async () => {
    if (!area) return
    try {
      const {height, width} = area
      onCrop({height, width, ...(await CropImage(uri, area, contentType))})
    } catch (error) {
      logger.logError(error, 'failed to crop photo')
      onError()
    }
  }

  return (
    <NativeModal
      backgroundColor={NewPalette.black}
      onDismiss={onDismiss}
      presentationStyle="fullScreen"
      visible
    >
      <View style={styles.picture}>
        <Cropper
          aspect={aspectRatio}
          crop={position}
          cropShape={cropShape === 'circle' ? 'round' : 'rect'}
          image={uri}
          onCropChange={setPosition}
          onCropComplete={(_, pixels) => setArea(pixels)}
          onZoomChange={setZoom}
          showGrid={false}
          zoom={zoom}
        />
      </View>
      <View style={styles.buttons}>
        <NewZorviButton
          color={NewPalette.white}
          label={t('shared:cancel')}
          mode="outlined"
          onPress={onDismiss}
          style={[styles.button, styles.transparentButton]}
        />
        <NewZorviButton
          disabled={!area}
          label={t('shared:save')}
          onPress={save}
          style={styles.button}
          testID={TestId.EditableImage_Crop}
        />
      </View>
    </NativeModal>
  )
}

const styles = StyleSheet.create({
  button: {minWidth: 100},
  buttons: {
    flexDirection: 'row',
    gap: StyleConstants.SPACING,
    justifyContent: 'center',
    padding: StyleConstants.SPACING,
  },
  transparentButton: {backgroundColor: 'transparent'},
  picture: {flex: 1},
})
