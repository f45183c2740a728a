import {useContext, useRef} from 'react'
import {type HostInstance, Keyboard, StyleSheet, type TextInputInstance, View} from 'react-native'
import {useSelector} from 'react-redux'
import {
  MessageFlags,
  type MessageFlagsRecord,
  type MessageMentions,
  type MessageRecord,
} from '@/model/chat/chatRecords'
import {ChatScreenContext, ChatScreenScrollContext} from '@/model/chat/ChatScreenContext'
import {
  AllThreadMessagesSelector,
  AllThreadPollsSelector,
  type ThreadsRootState,
} from '@/model/chat/threadsSelectors'
import {refusalKey} from '@/model/data/calls/refusals'
import {t} from '@/translations/translate'
import {useEscape} from '@/ui/focus/useEscape'
import {useBottomBar} from '@/ui/layout/bottomBars'
import {ConnectionStatusBar} from '@/ui/layout/notes/ConnectionStatusBar'
import {ScreenInViewContext} from '@/ui/overlays/layers/screenInView'
import {useHasOpened} from '@/ui/overlays/layers/useHasOpened'
import {useSnackbarDispatch} from '@/ui/overlays/snackbar/SnackbarContext'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {useCloseOnBack} from '@/ui/overlays/useCloseOnBack'
import {ConversationActionsContext, MessageNumbersContext} from '../bubbles/ConversationActions'
import {useLinkPreviewsListener} from '../bubbles/linkPreview/linkPreviews'
import {MessageInput, type WrittenMessage} from '../composer/MessageInput'
import {ChatScrollArea} from '../list/ChatScrollArea'
import {keyExtractor} from '../list/threadListItems'
import {ReactionsList} from '../reactions/controls/ReactionsList'
import {useReactionPress} from '../reactions/useReactionPress'
import {ConversationRow, isSelected} from './ConversationRow'
import {ConversationFooter} from './footer/ConversationFooter'
import {ChatRegistrationFlow} from './footer/EventRsvpGate'
import {NewestEnd, OldestEnd} from './ListEnds'
import {NotificationsOffBanner} from './NotificationsOffBanner'
import {ThreadPhotoViewer, useThreadPhotoViewer} from './photos/ThreadPhotoViewer'
import {useIsScreenReaderOn} from './reading/useIsScreenReaderOn'
import {useMarkInboxItemRead} from './reading/useMarkInboxItemRead'
import {useMarkThreadRead} from './reading/useMarkThreadRead'
import {useAnnounceMessages} from './reading/useAnnounceMessages'
import {ReactionEmojiPicker, useEmojiPicker} from './selection/ReactionEmojiPicker'
import {SelectedMessageActions} from './selection/SelectedMessageActions'
import {noSelection, useSelection} from './selection/useSelection'
import {useSendMessage} from './useSendMessage'
import {useStableActions} from './useStableActions'
import {useThreadRows} from './useThreadRows'
import type {useThreadWindow} from './useThreadWindow'

/** The text input returns @announce as a mention, but it is stored as a flag. */
const extractAnnounceFlag = (mentions: MessageMentions, flags: MessageFlagsRecord) => {
  const {[MessageFlags.ANNOUNCE]: announcement, ...people} = mentions
  return {
    flags: announcement ? {...flags, [MessageFlags.ANNOUNCE]: true as const} : flags,
    mentions: people,
  }
}

const useMessage = (messageId: string) => {
  const {threadId} = useContext(ChatScreenContext)
  return useSelector(
    (state: ThreadsRootState) => AllThreadMessagesSelector(state)[threadId]?.[messageId],
  )
}

export function Conversation({window}: {window: ReturnType<typeof useThreadWindow>}) {
  const {onBatchUploadMedia, threadId} = useContext(ChatScreenContext)
  const scrollRef = useContext(ChatScreenScrollContext)
  const showSnackbar = useShowSnackbar()
  const clearSnackbars = useSnackbarDispatch()
  const bottomBarRef = useBottomBar()
  const topRef = useRef<HostInstance>(null)
  const isInView = useContext(ScreenInViewContext)
  const messageInputApiRef = useRef<TextInputInstance>(null)
  const {
    clearSelection,
    onReactionCountLongPress,
    replyTo,
    replyToId,
    selection: lastSelection,
    ...selectionActions
  } = useSelection()
  const {resend, sendText} = useSendMessage()
  const toggleReaction = useReactionPress()
  const picker = useEmojiPicker()
  const isPickerNeeded = useHasOpened(picker.isOpen)
  const viewer = useThreadPhotoViewer()
  const isViewerNeeded = useHasOpened(viewer.isVisible)
  const rows = useThreadRows(window.threadContents)
  const messageNumbers = new Map(
    window.threadContents.map((item, index) => [keyExtractor(item), index + 1]),
  )
  useLinkPreviewsListener()
  useMarkThreadRead()
  useMarkInboxItemRead(window.threadContents)
  useAnnounceMessages(window.threadContents)

  const pressedMessage = useMessage(lastSelection.messageId)
  const replyToMessage = useMessage(replyToId)
  const pressedPoll = useSelector(
    (state: ThreadsRootState) => AllThreadPollsSelector(state)[threadId]?.[lastSelection.pollId],
  )
  // The selected item may have been deleted meanwhile.
  const selectedMessage = pressedMessage?.deleted ? undefined : pressedMessage
  const selectedPoll = pressedPoll?.deleted ? undefined : pressedPoll
  const isSelecting = Boolean(selectedMessage ?? selectedPoll)
  const selection = isSelecting ? lastSelection : noSelection
  useEscape(isSelecting, clearSelection)
  useCloseOnBack(isSelecting && isInView, clearSelection)
  const isScreenReaderOn = useIsScreenReaderOn()
  // Shown below the header, because a snackbar at the bottom would cover the failed message and its retry
  // button.
  const showSendError = (error: unknown) =>
    showSnackbar({
      anchorRef: topRef,
      position: 'bottom',
      text: t(refusalKey(error) ?? 'chats:sendFailed'),
      variant: 'danger',
    })

  const actions = useStableActions({
    ...selectionActions,
    clearSelection,
    onReactionCountLongPress: (listed: MessageRecord) => {
      Keyboard.dismiss()
      onReactionCountLongPress(listed)
    },
    onImageSelected: viewer.open,
    onMoreEmojiPress: () => picker.open(),
    onReactionPress: (...pressed: Parameters<typeof toggleReaction>) => {
      clearSelection()
      void toggleReaction(...pressed)
    },
    onResendMessage: (failed: MessageRecord) => {
      clearSnackbars({type: 'clear'})
      resend(failed.key ?? '', failed).catch(showSendError)
      // The message is now the newest.
      scrollRef.current?.scrollToBottom()
    },
    onStartReactionChooserEdit: picker.open,
    pressMessage: (pressed: MessageRecord) => {
      if (isSelecting) clearSelection()
      else if (pressed.image && pressed.contentType !== 'image/gif') {
        Keyboard.dismiss()
        viewer.open(pressed.key ?? '')
      } else selectionActions.onMessageSelected(pressed)
    },
  })

  const send = ({flags: given, media, mentions: written, text}: WrittenMessage) => {
    const {flags, mentions} = extractAnnounceFlag(written, given)
    // Media that are still uploading are stored after the text, so they also appear below it.
    const isMediaFirst = media.every(({result}) => result)
    const sendMedia = () => {
      if (media.length > 0) void onBatchUploadMedia(media)
    }
    if (isMediaFirst) sendMedia()
    if (text.trim()) {
      replyTo('')
      sendText(text, mentions, {flags, replyToMessageId: replyToId}).catch(showSendError)
    }
    if (!isMediaFirst) sendMedia()
    scrollRef.current?.scrollToBottom()
  }

  const actionBar = (selectedMessage || selectedPoll) && !selection.showReactionsListForMessage && (
    <SelectedMessageActions
      isInRow={isScreenReaderOn}
      mediaId={selection.mediaId}
      message={selectedMessage}
      poll={selectedPoll}
      replyToMessage={messageId => {
        replyTo(messageId)
        messageInputApiRef.current?.focus()
      }}
      unselectMessage={clearSelection}
    />
  )

  return (
    <ConversationActionsContext value={actions}>
      <View style={styles.screen}>
        <View collapsable={false} ref={topRef}>
          <ConnectionStatusBar />
        </View>
        <NotificationsOffBanner />
        <MessageNumbersContext value={messageNumbers}>
          <ChatScrollArea
            extraData={selection}
            footerElement={<OldestEnd isLoading={window.loadingMoreMessages} />}
            headerElement={<NewestEnd />}
            onLoadMoreMessages={window.onLoadMoreMessages}
            renderRow={row => (
              <>
                <ConversationRow row={row} selection={selection} />
                {isScreenReaderOn && isSelected(row, selection) && actionBar}
              </>
            )}
            rows={rows}
          />
        </MessageNumbersContext>
        <View ref={bottomBarRef}>
          <ConversationFooter>
            <MessageInput
              clearReplyToMessage={() => replyTo('')}
              messageInputApiRef={messageInputApiRef}
              onSendPress={send}
              onTouch={clearSelection}
              replyToMessage={replyToMessage}
            />
          </ConversationFooter>
          {!isScreenReaderOn && actionBar}
        </View>
        {selectedMessage && selection.showReactionsListForMessage && (
          <ReactionsList messageId={selection.messageId} onClose={clearSelection} />
        )}
        {isPickerNeeded && (
          <ReactionEmojiPicker
            message={selectedMessage}
            onPick={actions.onReactionPress}
            picker={picker}
          />
        )}
        {isViewerNeeded && <ThreadPhotoViewer viewer={viewer} />}
        <ChatRegistrationFlow />
      </View>
    </ConversationActionsContext>
  )
}

const styles = StyleSheet.create({screen: {flex: 1}})
