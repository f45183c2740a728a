import {useContext} from 'react'
import {StyleSheet, View} from 'react-native'
import type {MessageRecord} from '@/model/chat/chatRecords'
import {ChatScreenContext, ChatScreenScrollContext} from '@/model/chat/ChatScreenContext'
import {t} from '@/translations/translate'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewPalette} from '@/ui/look/palette'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {BubbleSizes} from './bubbleSizes'
import {MediaGridMessage} from './media/MediaGridMessage'
import {MessageImage} from './media/MessageImage'
import {ReplyToText} from './ReplyToText'

type ReplyProps = {currentMessage: MessageRecord; replyToMessage: MessageRecord}

/** Quotes the message that another one replies to. Pressing it scrolls to the original. */
export function ReplyToMessage({currentMessage, replyToMessage}: ReplyProps) {
  const {userId} = useContext(ChatScreenContext)
  const scrollRef = useContext(ChatScreenScrollContext)
  const {content = '', deleted, image, key = '', media} = replyToMessage
  const isUser = currentMessage.ownerId === userId
  return (
    <FadingPressable
      onPress={() => scrollRef.current?.scrollToMessage(key)}
      role="button"
      style={[styles.quote, isUser ? styles.own : styles.other]}
    >
      <ReplyToText
        pastTense
        replyToMessage={replyToMessage}
        senderUserId={currentMessage.ownerId ?? ''}
      />
      {media ? (
        <MediaGridMessage isReply isUser={isUser} message={replyToMessage} />
      ) : image ? (
        <MessageImage isReplyImage message={replyToMessage} />
      ) : (
        <View style={[styles.text, isUser && styles.ownText]}>
          <ZorviTypography color={NewPalette.grey[950]} numberOfLines={3} variant="body2-regular">
            {deleted ? t('chats:deletedMessage') : content.trim()}
          </ZorviTypography>
        </View>
      )}
    </FadingPressable>
  )
}

const styles = StyleSheet.create({
  other: {alignItems: 'flex-start'},
  own: {alignItems: 'flex-end'},
  ownText: {backgroundColor: NewPalette.secondary.lightest},
  quote: {gap: 4, marginTop: 4, maxWidth: '100%'},
  text: {
    // Darker than the bubbles, to set the quote apart from the reply.
    backgroundColor: NewPalette.grey[200],
    borderTopEndRadius: BubbleSizes.MESSAGE_BORDER_RADIUS,
    borderTopStartRadius: BubbleSizes.MESSAGE_BORDER_RADIUS,
    marginBottom: -10,
    maxWidth: BubbleSizes.MESSAGE_MAX_WIDTH,
    paddingBottom: 16,
    paddingHorizontal: 10,
    paddingTop: 6,
  },
})
