import {type ReactNode, useState} from 'react'
import {Keyboard, StyleSheet, View, type ViewStyle} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {IncrementUserInteraction} from '@/model/analytics/counters'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {AllPhotosAlbumId, type MediaRecord} from '@/model/media/mediaRecords'
import type {AssetUploadCallbacks} from '@/model/media/upload/useAssetUploader'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {ErrorMessage} from '@/ui/inputs/ErrorMessage'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {useHasOpened} from '@/ui/overlays/layers/useHasOpened'
import type {ListMenuItem} from '@/ui/overlays/menus/ZorviListMenu'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {EditPhotoFromAlbumModal} from '../albums/EditPhotoFromAlbumModal'
import {FetchRemoteImage} from '../upload/FetchRemoteImage'
import {EditableImageState} from './EditableImageState'
import {PhotoOptionsMenu} from './PhotoOptionsMenu'
import {PictureFrame, type PictureFrameProps} from './PictureFrame'
import {useChangePicture} from './useChangePicture'

export type EditableImageProps = PictureFrameProps &
  Pick<AssetUploadCallbacks, 'onUploadComplete' | 'onUploadStart'> & {
    /** Tells several slots apart; by default it is called by what it shows. */
    accessibilityLabel?: string
    /** Drawn in place of the frame; the press and the menu stay. */
    children?: ReactNode
    /** Offers the photos of the screen's group. */
    enableAlbumPhotos?: boolean
    /** Has no room below it to tell that an upload failed. */
    isSmall?: boolean
    onGenerateAiImage?: () => void
    onRemove?: () => void
    photoOptions?: readonly ListMenuItem[]
    /** Whose picture it is, where one folder holds those of many. */
    recordId?: string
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
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()
  const change = (next: EditableImageState) => {
    setState(next)
    if ((props.children || props.isSmall) && next === EditableImageState.UPLOAD_ERROR) {
      showSnackbar({text: t('shared:uploadError'), variant: 'danger'})
    }
  }
  return <PureEditableImage {...props} setState={change} state={state} />
}

const noOptions: readonly ListMenuItem[] = []

/** For forms that need to know when an upload runs. */
export function PureEditableImage({
  accessibilityLabel,
  children,
  enableAlbumPhotos = false,
  isSmall = false,
  onGenerateAiImage,
  onRemove,
  onUploadComplete,
  onUploadStart,
  photoOptions = noOptions,
  recordId,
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
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const {t} = useTranslation()
  const [isChooserOpen, openChooser, closeChooser] = useZorviDialogState()
  const [isTaking, setIsTaking] = useState(false)
  const [isMenuOpen, openMenu, closeMenu] = useZorviDialogState()
  const isChooserNeeded = useHasOpened(isChooserOpen)
  const isMenuNeeded = useHasOpened(isMenuOpen)
  const [sentUri, setSentUri] = useState('')
  const {cropper, pick, upload} = useChangePicture({
    aspectRatio: frame.aspectRatio ?? 1,
    cropShape: frame.cropShape,
    onUploadComplete,
    onUploadStart: (picture, running) => {
      setSentUri(picture.localUri)
      onUploadStart?.(picture, running)
    },
    setState,
    slot: [testID, recordId].join(' '),
    storagePath,
  })

  const openAlbum = () => {
    logger.logEvent(AnalyticsEvent.ALBUM_OPEN, {albumId: AllPhotosAlbumId, context: 'EditEvent'})
    void dispatch(IncrementUserInteraction(AnalyticsEvent.ALBUM_OPEN))
    openChooser()
  }
  const chooseFromAlbum = async (_index: number, photo: MediaRecord) => {
    const {imageHighRes, imageLowRes, imageMediumRes, imageOriginalRes} = photo
    const file = imageHighRes ?? imageMediumRes ?? imageLowRes ?? imageOriginalRes
    setState(EditableImageState.UPLOADING)
    setIsTaking(true)
    await upload({
      contentType: file?.contentType,
      fileName: '',
      height: file?.dimensionsHeight ?? 0,
      localUri: await FetchRemoteImage(file?.url ?? ''),
      width: file?.dimensionsWidth ?? 0,
    })
    const {communityId} = photo
    logger.logEvent(AnalyticsEvent.EditableImage_SelectedFromAlbum, {communityId})
    setIsTaking(false)
    closeChooser()
  }

  const edit = () => {
    logger.logEvent(AnalyticsEvent.EditableImage_Edit, {storagePath})
    Keyboard.dismiss()
    openMenu()
  }

  // The invitation to add a photo is the slot's name.
  const isInviting = !children && !frame.imageUri && frame.callToActionVisible
  return (
    <View style={{width}}>
      <FadingPressable
        accessibilityLabel={
          accessibilityLabel ?? (isInviting ? undefined : t('shared:photoOptions'))
        }
        aria-busy={state === EditableImageState.UPLOADING}
        onPress={edit}
        // A button can't hold another one.
        role={frame.onCancel || frame.showEditButton ? undefined : 'button'}
        style={styles.slot}
        testID={testID}
      >
        {children ?? (
          <PictureFrame
            {...frame}
            isUploading={state === EditableImageState.UPLOADING}
            onEdit={edit}
            // One that is drawn from words has none yet.
            sentUri={frame.onCancel ? '' : sentUri}
          />
        )}
      </FadingPressable>
      {!isSmall && !children && state === EditableImageState.UPLOAD_ERROR && (
        <View style={styles.error}>
          <ErrorMessage text={t('shared:uploadError')} />
        </View>
      )}
      {isMenuNeeded && (
        <PhotoOptionsMenu
          onAlbum={enableAlbumPhotos ? openAlbum : undefined}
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
      {isChooserNeeded && (
        <EditPhotoFromAlbumModal
          busy={isTaking}
          onDismiss={closeChooser}
          onSelectedPhoto={chooseFromAlbum}
          visible={isChooserOpen}
        />
      )}
      {cropper}
    </View>
  )
}

const styles = StyleSheet.create({
  error: {alignItems: 'center', marginTop: 8},
  slot: {width: '100%'},
})
