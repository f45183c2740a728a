import {useContext} from 'react'
import {StyleSheet, View, type ViewStyle} from 'react-native'
import {useSelector} from 'react-redux'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {ACTION_REMOVE_MEDIA_FROM_MESSAGE} from '@/model/chat/threadsActions'
import type {MediaRecord} from '@/model/media/mediaRecords'
import {MediaUtils} from '@/model/media/MediaUtils'
import {SendState} from '@/model/store/sendState'
import {
  selectPendingUploadProgress,
  selectPendingUploadState,
  type UiRootState,
} from '@/model/store/uiSelectors'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {t} from '@/translations/translate'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviImage} from '@/ui/media/ZorviImage'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {FullScreenToast} from '@/ui/overlays/FullScreenToast'
import {MediaGridSizes} from '../bubbleSizes'
import {UploadOverlay} from './UploadOverlay'

type CellProps = {
  /** Sending the whole message has failed. */
  isMessageUnsent?: boolean
  isSingle: boolean
  media: MediaRecord
  messageId: string
  onLongPress?: () => void
  onPress?: () => void
  style: ViewStyle
}

/** A photo or video of a message, with its upload state. */
export function MediaCell({
  isMessageUnsent = false,
  isSingle,
  media,
  messageId,
  onLongPress,
  onPress,
  style,
}: CellProps) {
  const dispatch = useAppDispatch()
  const {getUploadThumbnail, threadId} = useContext(ChatScreenContext)
  const [isToastShown, showToast, hideToast] = useZorviDialogState()
  const {photoId = '', video} = media
  const uploadState = useSelector((state: UiRootState) => selectPendingUploadState(state)[photoId])
  const progress = useSelector((state: UiRootState) => selectPendingUploadProgress(state)[photoId])
  const hasFailed = uploadState === SendState.ERROR || isMessageUnsent
  const storedUri = isSingle
    ? MediaUtils.GetBestImageMetadata(media, 500)[0]
    : MediaUtils.GetSquareUrl(media)
  const uri = getUploadThumbnail({mediaId: photoId})?.url ?? storedUri
  const variant = hasFailed
    ? 'error'
    : uploadState === SendState.STARTED
      ? 'loading'
      : video && 'playable'

  const dismissFailure = () => {
    hideToast()
    dispatch(ACTION_REMOVE_MEDIA_FROM_MESSAGE({assetId: photoId, messageId, threadId}))
  }

  return (
    <>
      <FadingPressable
        accessibilityLabel={t(video ? 'socialMedia:video' : 'chats:photo')}
        disabled={!onPress}
        onLongPress={onLongPress}
        onPress={hasFailed ? showToast : onPress}
        role={onPress && 'button'}
        style={[styles.cell, style]}
      >
        {uri ? (
          <ZorviImage
            recyclingKey={photoId}
            resizeWidth={MediaGridSizes.IMAGE_MAX_WIDTH + 150}
            style={styles.picture}
            uri={uri}
          />
        ) : (
          <View style={[styles.picture, styles.empty]} />
        )}
        <UploadOverlay progress={progress} size={isSingle ? 'lg' : 'sm'} variant={variant} />
      </FadingPressable>
      {isToastShown && (
        <FullScreenToast
          icon="close-circle"
          onDismiss={dismissFailure}
          subtext={t('chats:uploadFailedHint')}
          text={t('chats:uploadFailed')}
          visible
        />
      )}
    </>
  )
}

const styles = StyleSheet.create({
  cell: {borderRadius: StyleConstants.ROUNDNESS, overflow: 'hidden'},
  empty: {backgroundColor: NewPalette.grey[990]},
  picture: {height: '100%', width: '100%'},
})
