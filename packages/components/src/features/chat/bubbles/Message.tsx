import {StyleSheet, Text, type TextStyle, View} from 'react-native'
import type {MessageRecord} from '@/model/chat/chatRecords'
import {SendState} from '@/model/store/sendState'
import {toClockTime} from '@/model/time/dates'
import {StringContainsOnlyEmoji} from '@/translations/textHelpers'
import {t} from '@/translations/translate'
import {Spinner} from '@/ui/buttons/Spinner'
import {NewPalette} from '@/ui/look/palette'
import {TextStyles} from '@/ui/look/textStyles'
import {ZorviHyperlink} from '@/ui/text/ZorviHyperlink'
import {ZorviMarkdown} from '@/ui/text/ZorviMarkdown'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {BubbleSizes} from './bubbleSizes'
import type {ChatLinkPreviewRecord} from './linkPreview/linkPreviews'
import {MessageLinkPreview} from './linkPreview/MessageLinkPreview'
import {MessageImage} from './media/MessageImage'
import {MentionText} from './MentionText'
import {MessageNotDelivered} from './MessageNotDelivered'
import {MessagePressArea} from './MessagePressArea'
import {ReplyToMessage} from './ReplyToMessage'
import {splitMentions} from './splitMentions'

export type MessageProps = {
  caption?: string
  isSelected?: boolean
  /** Whether the current user wrote the message. */
  isUser: boolean
  linkPreview?: ChatLinkPreviewRecord
  message: MessageRecord
  /** The message that this one replies to. */
  messageRepliedTo?: MessageRecord
  onLongPress?: () => void
  /** Called after a press on a mention, which opens the user's profile. */
  onMentionPress?: () => void
  onPress?: () => void
  onResendMessage?: (message: MessageRecord) => void
  sendState?: SendState
  /** Renders Markdown. Ignored for messages with mentions. */
  useMarkdown?: boolean
}

const bubbleColor = (isUser: boolean, isPale: boolean) =>
  isUser ? NewPalette.secondary[isPale ? 'light' : 'base'] : NewPalette.grey[isPale ? 200 : 100]

/** The bubble of a message. Also works outside a conversation, for example as a preview. */
export function Message(props: MessageProps) {
  const {
    caption,
    isSelected = false,
    isUser,
    linkPreview,
    message,
    messageRepliedTo,
    onLongPress,
    onPress,
    onResendMessage,
    sendState,
  } = props
  const {createdAt = 0, deleted = false} = message
  const backgroundColor = bubbleColor(isUser, isSelected || deleted)
  const color = isUser ? NewPalette.white : NewPalette.fg

  return (
    <View style={isUser ? styles.own : styles.other}>
      {messageRepliedTo && (
        <ReplyToMessage currentMessage={message} replyToMessage={messageRepliedTo} />
      )}
      <MessagePressArea
        isDisabled={deleted}
        messageId={message.key ?? ''}
        onLongPress={onLongPress}
        onPress={onPress}
        style={[styles.row, isUser && styles.ownRow]}
      >
        <View style={[styles.column, isUser && styles.ownColumn]}>
          <Bubble {...props} backgroundColor={backgroundColor} color={color} />
          {linkPreview && !deleted && (
            <MessageLinkPreview
              backgroundColor={backgroundColor}
              color={color}
              linkPreview={linkPreview}
            />
          )}
          {caption && !StringContainsOnlyEmoji(message.content ?? '') && (
            <ZorviTypography
              align="right"
              color={NewPalette.grey[990]}
              style={styles.caption}
              variant="caption-medium"
            >
              {caption}
            </ZorviTypography>
          )}
        </View>
        {sendState === SendState.STARTED && !deleted && (
          <Spinner color={NewPalette.grey[500]} size="small" style={styles.spinner} />
        )}
        {isUser && sendState === SendState.ERROR && !deleted && (
          <MessageNotDelivered message={message} onResendMessage={onResendMessage} />
        )}
        {isSelected && (
          <Text maxFontSizeMultiplier={1.2} numberOfLines={1} style={styles.time}>
            {clockTime(createdAt)}
          </Text>
        )}
      </MessagePressArea>
    </View>
  )
}

const clockTime = (time: number) => {
  const twoDigits = (number: number) => String(number).padStart(2, '0')
  const {hour, minute} = toClockTime(time)
  return `${twoDigits(hour)}:${twoDigits(minute)}`
}

function Bubble({
  backgroundColor,
  color,
  isUser,
  message,
  onMentionPress,
  useMarkdown = false,
}: MessageProps & {backgroundColor: string; color: string}) {
  const {content = '', deleted, image, mentions} = message
  if (!deleted && StringContainsOnlyEmoji(content)) {
    return <Text style={styles.emoji}>{content}</Text>
  }
  if (image && !deleted) return <MessageImage message={message} />

  const textStyle: TextStyle = {...TextStyles.body1, color, lineHeight: 20}
  const linkStyle: TextStyle = {
    color: isUser ? color : NewPalette.secondary.base,
    textDecorationLine: isUser ? 'underline' : 'none',
  }
  const parts = splitMentions(deleted ? t('chats:deletedMessage') : content, mentions)
  const isPlain = deleted || parts.every(({userId}) => !userId)
  return (
    <View style={[styles.bubble, {backgroundColor}]}>
      {isPlain && useMarkdown ? (
        <ZorviMarkdown linkStyle={linkStyle} text={content} textStyle={textStyle} />
      ) : (
        <ZorviHyperlink linkStyle={linkStyle}>
          <Text style={textStyle}>
            {isPlain
              ? parts.map(({text}) => text).join('')
              : parts.map(({text, userId}, index) =>
                  userId ? (
                    <MentionText
                      key={index}
                      onPress={onMentionPress}
                      userId={userId}
                      value={text}
                    />
                  ) : (
                    text
                  ),
                )}
          </Text>
        </ZorviHyperlink>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  bubble: {
    borderRadius: BubbleSizes.MESSAGE_BORDER_RADIUS,
    maxWidth: '100%',
    padding: BubbleSizes.MESSAGE_PADDING,
  },
  caption: {marginTop: 4},
  column: {
    alignItems: 'flex-start',
    flexShrink: 1,
    maxWidth: BubbleSizes.MESSAGE_MAX_WIDTH,
    // On web, a long URL would otherwise push the bubble off the screen.
    minWidth: 0,
  },
  emoji: {
    // Some emoji are text glyphs, which take the text color.
    color: NewPalette.fg,
    fontSize: 35,
    lineHeight: 44,
    maxWidth: BubbleSizes.MESSAGE_MAX_WIDTH,
  },
  other: {alignItems: 'flex-start', paddingStart: BubbleSizes.MESSAGE_MARGIN},
  own: {alignItems: 'flex-end', paddingStart: BubbleSizes.MESSAGE_MARGIN},
  ownColumn: {alignItems: 'flex-end'},
  ownRow: {flexDirection: 'row-reverse'},
  row: {
    alignItems: 'center',
    flexDirection: 'row',
    maxWidth: '100%',
  },
  spinner: {height: 25, marginHorizontal: 10, width: 25},
  // Lies in the margin, since taking space from the bubble would rewrap its text.
  time: {
    bottom: 0,
    color: NewPalette.grey[500],
    fontSize: 10,
    paddingEnd: 6,
    position: 'absolute',
    start: -BubbleSizes.MESSAGE_MARGIN,
    textAlign: 'right',
    width: BubbleSizes.MESSAGE_MARGIN,
  },
})
