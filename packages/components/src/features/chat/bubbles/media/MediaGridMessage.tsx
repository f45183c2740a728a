import {Keyboard, StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import type {MessageRecord} from '@/model/chat/chatRecords'
import {SendState} from '@/model/store/sendState'
import {ContentSendStateSelector, type UiRootState} from '@/model/store/uiSelectors'
import {wasUploadInterrupted} from '../../screen/photos/useBatchMedia'
import {BubbleSizes, MediaGridSizes} from '../bubbleSizes'
import {MediaCell} from './MediaCell'
import {cellSize, listMessageMedia} from './messageMedia'
import {useThreadPhotoRecords} from './useThreadPhotoRecords'

type GridProps = {
  /** Shows small, faded images, as a quote above a reply. */
  isReply?: boolean
  isUser: boolean
  message: MessageRecord
  /** Opens the photo viewer at this photo. */
  onImageSelected?: (photoId: string) => void
  onMessageSelected?: (message: MessageRecord, photoId: string) => void
}

/** The photos and videos of a message. */
export function MediaGridMessage({
  isReply = false,
  isUser,
  message,
  onImageSelected,
  onMessageSelected,
}: GridProps) {
  const {deleted, key = ''} = message
  const photos = useThreadPhotoRecords()
  const sendState = useSelector((state: UiRootState) => ContentSendStateSelector(state, key))
  const hasFailed =
    sendState === SendState.ERROR ||
    (sendState === SendState.UNKNOWN && wasUploadInterrupted(message))
  if (deleted) return null
  const items = listMessageMedia(message, photos)
  const size = cellSize(items, isReply)
  const isPressable = !isReply && onImageSelected

  return (
    <View style={[styles.row, isUser && styles.ownRow, isReply && styles.reply]}>
      <View style={[styles.grid, isUser && styles.ownGrid]}>
        {items.map(media => (
          <MediaCell
            isMessageUnsent={isUser && hasFailed}
            isSingle={items.length === 1}
            key={media.photoId}
            media={media}
            messageId={key}
            {...(isPressable && {
              onLongPress: () => onMessageSelected?.(message, media.photoId ?? ''),
              onPress: () => {
                Keyboard.dismiss()
                onImageSelected(media.photoId ?? '')
              },
            })}
            style={size}
          />
        ))}
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  grid: {
    flexDirection: 'row',
    flexShrink: 1,
    flexWrap: 'wrap',
    gap: 8,
    maxWidth: MediaGridSizes.MESSAGE_MAX_WIDTH,
  },
  ownGrid: {justifyContent: 'flex-end'},
  ownRow: {flexDirection: 'row-reverse'},
  // The reply overlaps its lower edge.
  reply: {marginBottom: -18, marginHorizontal: 0, opacity: 0.5},
  row: {flexDirection: 'row', marginHorizontal: BubbleSizes.MESSAGE_MARGIN},
})
