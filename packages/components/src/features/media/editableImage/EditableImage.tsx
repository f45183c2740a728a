import {type ReactNode, useState} from 'react'
import {Keyboard, Pressable, StyleSheet, View, type ViewStyle} from 'react-native'
import {ErrorMessage} from '../../../ui/inputs/ErrorMessage'
import type {ListMenuItem} from '../../../ui/overlays/ZorviListMenu'
import {useIsNeeded} from '../../../ui/overlays/useIsNeeded'
import {useZorviDialogState} from '../../../ui/overlays/useZorviDialogState'
import {useTranslation} from '../../../ui/translations/useTranslation'
import {AnalyticsEvent} from '../../analytics/AnalyticsEvent'
import {useLoggingService} from '../../analytics/LoggingContext'
import type {AssetUploadCallbacks} from '../upload/useAssetUploader'
import {EditableImageState} from './EditableImageState'
import {PhotoOptionsMenu} from './PhotoOptionsMenu'
import {PictureFrame, type PictureFrameProps} from './PictureFrame'
import {useChangePicture} from './useChangePicture'

export type EditableImageProps = PictureFrameProps &
  Pick<AssetUploadCallbacks, 'onUploadComplete' | 'onUploadStart'> & {
    /** Drawn in place of the frame; the press and the menu stay. */
    children?: ReactNode
    onGenerateAiImage?: () => void
    onRemove?: () => void
    photoOptions?: readonly ListMenuItem[]
    /** The storage's folder for this form's pictures. */
    storagePath: string
    testID?: string
    width?: ViewStyle['width']
  }

/**
 * The slot of a form that takes one picture. It uploads a new one and hands it over; what it shows is
 * what the form gives back.
 */
export function EditableImage(props: EditableImageProps) {
  const [state, setState] = useState<EditableImageState>(EditableImageState.IDLE)
  return <PureEditableImage {...props} setState={setState} state={state} />
}

const noOptions: readonly ListMenuItem[] = []

/** For forms that need to know when an upload runs. */
export function PureEditableImage({
  children,
  onGenerateAiImage,
  onRemove,
  onUploadComplete,
  onUploadStart,
  photoOptions = noOptions,
  setState,
  state,
  storagePath,
  testID,
  width = '100%',
  ...frame
}: EditableImageProps & {
  setState: (state: EditableImageState) => void
  state: EditableImageState
}) {
  const logger = useLoggingService()
  const {t} = useTranslation()
  const [isMenuOpen, openMenu, closeMenu] = useZorviDialogState()
  const isMenuNeeded = useIsNeeded(isMenuOpen)
  const {pick} = useChangePicture({onUploadComplete, onUploadStart, setState, storagePath})

  const edit = () => {
    logger.logEvent(AnalyticsEvent.EditableImage_Edit, {storagePath})
    Keyboard.dismiss()
    openMenu()
  }

  return (
    <View style={{width}}>
      <Pressable
        accessibilityLabel={t('shared:photoOptions')}
        aria-busy={state === EditableImageState.UPLOADING}
        onPress={edit}
        role="button"
        style={styles.slot}
        testID={testID}
      >
        {children ?? (
          <PictureFrame
            {...frame}
            isUploading={state === EditableImageState.UPLOADING}
            onEdit={edit}
          />
        )}
      </Pressable>
      {!children && state === EditableImageState.UPLOAD_ERROR && (
        <View style={styles.error}>
          <ErrorMessage text={t('shared:uploadError')} />
        </View>
      )}
      {isMenuNeeded && (
        <PhotoOptionsMenu
          onCamera={() => pick('camera')}
          onDismiss={closeMenu}
          onGenerateAiImage={onGenerateAiImage}
          onLibrary={() => pick('library')}
          onRemove={frame.imageUri ? onRemove : undefined}
          photoOptions={photoOptions}
          storagePath={storagePath}
          visible={isMenuOpen}
        />
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  error: {alignItems: 'center', marginTop: 8},
  slot: {width: '100%'},
})
