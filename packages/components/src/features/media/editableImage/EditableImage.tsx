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
    /** Needed if a screen has several of these; defaults to the visible text or "Photo options". */
    accessibilityLabel?: string
    /** Replaces the picture frame. Pressing it still opens the menu. */
    children?: ReactNode
    /** Also offers the photos of the surrounding group's album. */
    enableAlbumPhotos?: boolean
    /**
     * Shows a failed upload in a snackbar instead of below the picture. For pictures that are saved at once:
     * the user may have left the screen.
     */
    isErrorInSnackbar?: boolean
    /** In pixels. Larger pictures are scaled down. */
    longestSide?: number
    onGenerateAiImage?: () => void
    onRemove?: () => void
    photoOptions?: readonly ListMenuItem[]
    /** The id of the picture's record, if records share a storage folder. */
    recordId?: string
    /** The storage folder for uploads. */
    storagePath: string
    testID?: string
    width?: ViewStyle['width']
  }

/**
 * A form field for a picture. It uploads a new picture and passes it to the form, and shows what
 * the form sets as `imageUri`.
 */
export function EditableImage(props: EditableImageProps) {
  const [state, setState] = useState<EditableImageState>(EditableImageState.IDLE)
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()
  const change = (next: EditableImageState) => {
    setState(next)
    if ((props.children || props.isErrorInSnackbar) && next === EditableImageState.UPLOAD_ERROR) {
      showSnackbar({text: t('shared:uploadError'), variant: 'danger'})
    }
  }
  return <PureEditableImage {...props} setState={change} state={state} />
}

const noOptions: readonly ListMenuItem[] = []

/** For forms that control the upload state themselves. */
export function PureEditableImage({
  accessibilityLabel,
  children,
  enableAlbumPhotos = false,
  isErrorInSnackbar = false,
  longestSide = 1000,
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
  const [isAlbumOpen, openAlbumModal, closeAlbumModal] = useZorviDialogState()
  const [isImporting, setIsImporting] = useState(false)
  const [isMenuOpen, openMenu, closeMenu] = useZorviDialogState()
  const hasAlbumOpened = useHasOpened(isAlbumOpen)
  const hasMenuOpened = useHasOpened(isMenuOpen)
  const {cropper, pick, upload} = useChangePicture({
    aspectRatio: frame.aspectRatio ?? 1,
    cropShape: frame.cropShape,
    longestSide,
    onUploadComplete,
    onUploadStart,
    setState,
    slot: [testID, recordId].join(' '),
    storagePath,
  })

  const openAlbum = () => {
    logger.logEvent(AnalyticsEvent.ALBUM_OPEN, {albumId: AllPhotosAlbumId, context: 'EditEvent'})
    void dispatch(IncrementUserInteraction(AnalyticsEvent.ALBUM_OPEN))
    openAlbumModal()
  }
  const chooseFromAlbum = async (_index: number, photo: MediaRecord) => {
    const {imageHighRes, imageLowRes, imageMediumRes, imageOriginalRes} = photo
    const file = imageHighRes ?? imageMediumRes ?? imageLowRes ?? imageOriginalRes
    setState(EditableImageState.UPLOADING)
    setIsImporting(true)
    const picture = {
      contentType: file?.contentType,
      fileName: '',
      height: file?.dimensionsHeight ?? 0,
      localUri: file?.url ?? '',
      width: file?.dimensionsWidth ?? 0,
    }
    const download = FetchRemoteImage(picture.localUri, picture.contentType)
    await upload(
      picture,
      download.then(localUri => ({...picture, localUri})),
    )
    const {communityId} = photo
    logger.logEvent(AnalyticsEvent.EditableImage_SelectedFromAlbum, {communityId})
    setIsImporting(false)
    closeAlbumModal()
  }

  const edit = () => {
    logger.logEvent(AnalyticsEvent.EditableImage_Edit, {storagePath})
    Keyboard.dismiss()
    openMenu()
  }

  // The visible call to action is the button's label.
  const hasCallToAction = !children && !frame.imageUri && frame.callToActionVisible
  return (
    <View style={{width}}>
      <FadingPressable
        accessibilityLabel={
          accessibilityLabel ?? (hasCallToAction ? undefined : t('shared:photoOptions'))
        }
        aria-busy={state === EditableImageState.UPLOADING}
        onPress={edit}
        // A button must not contain other buttons.
        role={frame.onCancel || frame.showEditButton ? undefined : 'button'}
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
      </FadingPressable>
      {!isErrorInSnackbar && !children && state === EditableImageState.UPLOAD_ERROR && (
        <View style={styles.error}>
          <ErrorMessage text={t('shared:uploadError')} />
        </View>
      )}
      {hasMenuOpened && (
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
      {hasAlbumOpened && (
        <EditPhotoFromAlbumModal
          busy={isImporting}
          onDismiss={closeAlbumModal}
          onSelectedPhoto={chooseFromAlbum}
          visible={isAlbumOpen}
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
