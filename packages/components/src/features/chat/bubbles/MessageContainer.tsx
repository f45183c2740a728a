import {memo, useContext, useState} from 'react'
import {StyleSheet, Text, View} from 'react-native'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {
  selectUserFullName,
  type UserProfilesRootState,
} from '@/model/auth/profiles/userProfilesSelectors'
import type {MessageRecord} from '@/model/chat/chatRecords'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import type {ReactionEntry} from '@/model/chat/reactions/reactionRecords'
import {
  makeCurrentReactionForMessageSelector,
  MessageReactionsSelector,
  type ReactionsRootState,
} from '@/model/chat/reactions/reactionsSelectors'
import {resolveTonelessSymbol} from '@/model/chat/reactions/skinTones'
import {AllThreadMessagesSelector, type ThreadsRootState} from '@/model/chat/threadsSelectors'
import {ContentSendStateSelector, type UiRootState} from '@/model/store/uiSelectors'
import {useTranslation} from '@/translations/useTranslation'
import {NewPalette} from '@/ui/look/palette'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {ReactionChooser} from '../reactions/controls/ReactionChooser'
import {ReactionCounts} from '../reactions/controls/ReactionCounts'
import {useDefaultEmojiTone} from '../reactions/controls/useDefaultEmojiTone'
import {BubbleSizes} from './bubbleSizes'
import {ConversationActionsContext} from './ConversationActions'
import {useLinkPreviewsQuery} from './linkPreview/linkPreviews'
import {MediaGridMessage} from './media/MediaGridMessage'
import {Message, type MessageProps} from './Message'
import {MessageBio} from './MessageBio'
import {ThreadTimestamp} from './ThreadTimestamp'

type ContainerProps = {
  isSelected: boolean
  message: MessageRecord
  /** Shows the "New messages" divider above the message. */
  showLastReadMessage: boolean
  showReactionsMenu: boolean
  showSender: boolean
  showTimestamp: boolean
}

/** A message in the list, with its author, time and reactions. */
export const MessageContainer = memo(function MessageContainer({
  isSelected,
  message,
  showLastReadMessage,
  showReactionsMenu,
  showSender,
  showTimestamp,
}: ContainerProps) {
  const {threadId, threadType, userId} = useContext(ChatScreenContext)
  const actions = useContext(ConversationActionsContext)
  const {createdAt = 0, deleted, key = '', media, ownerId = ''} = message
  const reactions = useSelector((state: ReactionsRootState) =>
    MessageReactionsSelector(state, threadId, key),
  )
  const isUser = ownerId === userId
  const fullName = useSelector((state: UserProfilesRootState) => selectUserFullName(state, ownerId))
  const hasMedia = media && Object.keys(media).length > 0

  return (
    <View style={styles.container}>
      {showLastReadMessage && <NewMessagesLine />}
      {showTimestamp && <ThreadTimestamp timestamp={createdAt} />}
      {(showSender || showTimestamp) && (
        <MessageBio
          isUser={isUser}
          threadType={threadType}
          userFullName={fullName}
          userId={ownerId}
        />
      )}
      {hasMedia ? (
        <MediaGridMessage
          isUser={isUser}
          message={message}
          onImageSelected={actions.onImageSelected}
          onMessageSelected={actions.onMessageSelected}
        />
      ) : (
        <TextMessage isSelected={isSelected} isUser={isUser} message={message} />
      )}
      {!deleted && (reactions || showReactionsMenu) && (
        <Reactions
          isUser={isUser}
          message={message}
          reactions={reactions}
          showReactionsMenu={showReactionsMenu}
        />
      )}
    </View>
  )
})

const webAddressPattern = /https?:\/\/|www\.|\.[a-z]{2,}/i

function TextMessage({
  isSelected,
  isUser,
  message,
}: Pick<MessageProps, 'isSelected' | 'isUser' | 'message'>) {
  const {threadId} = useContext(ChatScreenContext)
  const actions = useContext(ConversationActionsContext)
  const {content = '', image, key = '', replyToMessageId = ''} = message
  const sendState = useSelector((state: UiRootState) => ContentSendStateSelector(state, key))
  const repliedTo = useSelector(
    (state: ThreadsRootState) => AllThreadMessagesSelector(state)[threadId]?.[replyToMessageId],
  )
  const props: MessageProps = {
    isSelected,
    isUser,
    message,
    messageRepliedTo: repliedTo,
    onLongPress: () => actions.onMessageSelected(message),
    // Deselects the message, since a press on a mention opens a profile.
    onMentionPress: actions.clearSelection,
    onPress: () => actions.pressMessage(message),
    onResendMessage: actions.onResendMessage,
    sendState,
  }
  // Only messages that may contain a link subscribe to link previews.
  return webAddressPattern.test(content) && !image ? (
    <LinkedMessage {...props} />
  ) : (
    <Message {...props} />
  )
}

function LinkedMessage(props: MessageProps) {
  const {threadId} = useContext(ChatScreenContext)
  const {key = ''} = props.message
  const {data: linkPreview} = useLinkPreviewsQuery(threadId, previews => previews?.[key])
  return <Message {...props} linkPreview={linkPreview} />
}

const noReactions: Record<string, ReactionEntry> = {}

type ReactionsProps = Pick<ContainerProps, 'message' | 'showReactionsMenu'> & {
  isUser: boolean
  reactions?: Record<string, ReactionEntry>
}

function Reactions({isUser, message, reactions = noReactions, showReactionsMenu}: ReactionsProps) {
  const logger = useLoggingService()
  const {threadId, userId} = useContext(ChatScreenContext)
  const actions = useContext(ConversationActionsContext)
  const [tone] = useDefaultEmojiTone()
  const {key: messageId = ''} = message
  const [selectOwnReactions] = useState(() =>
    makeCurrentReactionForMessageSelector(userId, threadId, messageId),
  )
  const ownReactions = useSelector(selectOwnReactions)

  const pressCount = ([oldest, ...others]: readonly ReactionEntry[]) => {
    if (!oldest) return
    const isActive = [oldest, ...others].some(reaction => reaction.userId === userId)
    const symbol = resolveTonelessSymbol(oldest.symbol)
    actions.onReactionPress(message, 'reaction-chip', {isActive, symbol, tone})
  }

  return (
    <>
      <ReactionCounts
        containerStyle={[styles.counts, isUser && styles.ownCounts]}
        onLongPressCount={([oldest]) => {
          logger.logEvent(AnalyticsEvent.Reactions_Reaction_LongPressed, {
            ...oldest,
            context: 'chat',
            messageId,
            threadId,
          })
          actions.onReactionCountLongPress(message)
        }}
        onPressAdd={() => {
          logger.logEvent(AnalyticsEvent.Reactions_NewReactionBtn_Pressed, {messageId, threadId})
          actions.onMessageSelected(message)
        }}
        onPressCount={pressCount}
        reactions={reactions}
      />
      {showReactionsMenu && (
        <ReactionChooser
          containerStyle={[styles.chooser, isUser ? styles.ownChooser : styles.othersChooser]}
          currentSelectedReactions={ownReactions}
          defaultSkinTone={tone}
          onLongPress={actions.onStartReactionChooserEdit}
          onMoreEmojiPress={actions.onMoreEmojiPress}
          onPress={choice => actions.onReactionPress(message, 'quick-reaction-menu', choice)}
        />
      )}
    </>
  )
}

function NewMessagesLine() {
  const {t} = useTranslation()
  return (
    <View style={styles.divider}>
      <View style={styles.line} />
      <ZorviTypography
        accessibilityLabel={t('chats:newMessages')}
        color={NewPalette.secondary.base}
        variant="caption-medium"
      >
        <Text aria-hidden>▼ </Text>
        {t('chats:newMessages')}
        <Text aria-hidden> ▼</Text>
      </ZorviTypography>
      <View style={styles.line} />
    </View>
  )
}

const styles = StyleSheet.create({
  // Overlaps the message and the next row, so that opening it doesn't shift the list.
  chooser: {bottom: -38, position: 'absolute'},
  container: {paddingHorizontal: 10, paddingTop: 4},
  counts: {marginHorizontal: BubbleSizes.MESSAGE_MARGIN, marginVertical: 8},
  divider: {...ViewStyles.Row, gap: 10, paddingVertical: 8},
  line: {backgroundColor: NewPalette.secondary.base, flex: 1, height: 1},
  othersChooser: {start: 10},
  ownChooser: {end: 10},
  ownCounts: {justifyContent: 'flex-end'},
})
