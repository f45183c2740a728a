import {useContext} from 'react'
import {StyleSheet, View} from 'react-native'
import type {MessageRecord} from '@/model/chat/chatRecords'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {t} from '@/translations/translate'
import {CloseButton} from '@/ui/buttons/CloseButton'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {BubbleSizes} from '../bubbles/bubbleSizes'
import {mediaLabel} from '../bubbles/media/messageMedia'
import {ReplyToText} from '../bubbles/ReplyToText'

/** The message that the next one replies to. */
export function ReplyPreview({message, onClose}: {message: MessageRecord; onClose: () => void}) {
  const {userId} = useContext(ChatScreenContext)
  return (
    <View style={styles.preview}>
      <View style={styles.row}>
        <ReplyToText containerStyle={styles.who} replyToMessage={message} senderUserId={userId} />
        <CloseButton backgroundColor="none" onPress={onClose} />
      </View>
      <View style={styles.quote}>
        <ZorviTypography color={NewPalette.grey[950]} numberOfLines={2} variant="body2-regular">
          {message.deleted ? t('chats:deletedMessage') : message.content || t(mediaLabel(message))}
        </ZorviTypography>
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  preview: {paddingHorizontal: StyleConstants.SPACING, paddingTop: StyleConstants.SPACING / 2},
  quote: {
    alignSelf: 'flex-start',
    backgroundColor: NewPalette.grey[100],
    borderRadius: BubbleSizes.MESSAGE_BORDER_RADIUS,
    maxWidth: BubbleSizes.MESSAGE_MAX_WIDTH,
    padding: BubbleSizes.MESSAGE_PADDING,
  },
  row: {...ViewStyles.Row, justifyContent: 'space-between'},
  who: {flexShrink: 1, justifyContent: 'flex-start'},
})
