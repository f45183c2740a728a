import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {type AuthRootState, selectActiveUserId} from '@/model/auth/authSelectors'
import type {MessageRecord} from '@/model/chat/chatRecords'
import {MediaUtils} from '@/model/media/MediaUtils'
import {selectLocalPhotoUris, type UiRootState} from '@/model/store/uiSelectors'
import {NewPalette} from '@/ui/look/palette'
import {ZorviImage} from '@/ui/media/ZorviImage'
import {BubbleSizes} from '../bubbleSizes'
import {singlePictureSize} from './messageMedia'
import {useThreadPhotoRecords} from './useThreadPhotoRecords'

type ImageProps = {
  /** Shows a small, faded image, as a quote above a reply. */
  isReplyImage?: boolean
  message: MessageRecord
}

/** The image of a message in the old format. Its photo record has the same id as the message. */
export function MessageImage({isReplyImage = false, message}: ImageProps) {
  const {image = '', imageHeight = 0, imageWidth = 0, key = '', ownerId} = message
  const photo = useThreadPhotoRecords()?.[key]
  const localUri = useSelector((state: UiRootState) => selectLocalPhotoUris(state)[key])
  const isUser = useSelector((state: AuthRootState) => selectActiveUserId(state)) === ownerId
  const stored = MediaUtils.GetBestImageMetadata(photo, BubbleSizes.MESSAGE_MAX_WIDTH)
  const [uri, width, height] = stored[0] ? stored : [image, imageWidth, imageHeight]
  const shownUri = localUri || uri
  if (!shownUri) return null
  const size = singlePictureSize(width, height, isReplyImage)
  return (
    <View style={isReplyImage && styles.reply}>
      <ZorviImage
        style={{
          ...size,
          backgroundColor: isUser ? NewPalette.secondary.lightest : NewPalette.grey[200],
          borderRadius: BubbleSizes.MESSAGE_BORDER_RADIUS,
        }}
        uri={shownUri}
      />
    </View>
  )
}

// The reply overlaps its lower edge.
const styles = StyleSheet.create({reply: {marginBottom: -18, opacity: 0.5}})
