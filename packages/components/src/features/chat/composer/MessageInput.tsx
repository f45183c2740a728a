import Send from 'lucide-react-native/icons/send'
import {useContext, useState} from 'react'
import {Keyboard, StyleSheet, type TextInputInstance, View} from 'react-native'
import type {MessageFlagsRecord, MessageMentions, MessageRecord} from '@/model/chat/chatRecords'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {
  THREAD_TYPE_ANNOUNCEMENT,
  THREAD_TYPE_DIRECT,
  THREAD_TYPE_GROUP,
  THREAD_TYPE_SUPPORT,
} from '@/model/chat/threadTypes'
import {type PendingMedia, usePendingMedia} from '@/model/chat/usePendingMedia'
import type {UploadMetadata, UploadResult} from '@/model/media/upload/uploadRecords'
import type {TextKey} from '@/translations/textKeys'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {useMarkUnsavedForm} from '@/ui/forms/unsavedForms'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {useHasOpened} from '@/ui/overlays/layers/useHasOpened'
import {TestId} from '@/ui/testIds/TestId'
import {AnnouncementDialog} from './AnnouncementDialog'
import {ChatFeatures} from './attachments/ChatFeatures'
import {GiphyCarousel} from './gifs/GiphyCarousel'
import {useGiphyCarousel} from './gifs/useGiphyCarousel'
import {AnnounceIntroduction} from './mentions/AnnounceIntroduction'
import {MentionsTextInput} from './mentions/MentionsTextInput'
import {PendingMediaStrip} from './PendingMediaStrip'
import {ReplyPreview} from './ReplyPreview'
import {noMentions, useDraft} from './useDraft'

export type WrittenMessage = {
  flags: MessageFlagsRecord
  media: readonly PendingMedia[]
  mentions: MessageMentions
  text: string
}

type MessageInputProps = {
  clearReplyToMessage: () => void
  messageInputApiRef: {current: TextInputInstance | null}
  onSendPress: (message: WrittenMessage) => void
  /** The user touches the text input. */
  onTouch: () => void
  /** The message that the next one replies to. */
  replyToMessage?: MessageRecord
}

const placeholders: Record<string, TextKey> = {
  [THREAD_TYPE_ANNOUNCEMENT]: 'topics:sendAnnouncement',
  [THREAD_TYPE_DIRECT]: 'topics:sendDirectMessage',
  [THREAD_TYPE_GROUP]: 'topics:sendDirectMessage',
  [THREAD_TYPE_SUPPORT]: 'topics:messageToZorvi',
}

export function MessageInput({
  clearReplyToMessage,
  messageInputApiRef,
  onSendPress,
  onTouch,
  replyToMessage,
}: MessageInputProps) {
  const {t} = useTranslation()
  const {threadId, threadType} = useContext(ChatScreenContext)
  const {
    clearDraft,
    draft: {mentions, text},
    setDraft,
  } = useDraft(threadId)
  const {add, clear, media, remove, replace} = usePendingMedia()
  // Text is stored as a draft, attachments are not.
  useMarkUnsavedForm(media.length > 0)
  const gifs = useGiphyCarousel()
  const [textInputFocused, setTextInputFocused] = useState(false)
  const [isDialogOpen, openDialog, closeDialog] = useZorviDialogState()
  const isDialogNeeded = useHasOpened(isDialogOpen)
  const canSend = text.trim() !== '' || media.length > 0

  const send = (flags: MessageFlagsRecord = {}) => {
    if (!canSend) return
    clearDraft()
    clear()
    onSendPress({flags, media, mentions, text})
  }
  const submit = () => {
    if (threadType !== THREAD_TYPE_ANNOUNCEMENT) return send()
    Keyboard.dismiss()
    openDialog()
  }
  const showGifs = (isShown: boolean) => {
    gifs.show(isShown)
    // Opens the keyboard for the GIF search.
    if (isShown) setTimeout(() => messageInputApiRef.current?.focus(), 100)
  }
  const pickGif = (metadata: UploadMetadata, upload: Promise<UploadResult>) => {
    replace(metadata, upload)
    gifs.show(false)
    messageInputApiRef.current?.focus()
  }
  const placeholder =
    placeholders[threadType] ?? (gifs.giphyVisible ? 'topics:searchGiphy' : 'topics:sendMessage')

  return (
    <View>
      {replyToMessage && <ReplyPreview message={replyToMessage} onClose={clearReplyToMessage} />}
      {gifs.giphyVisible && <GiphyCarousel onPick={pickGif} searchTerm={gifs.search} />}
      <View style={styles.row}>
        <ChatFeatures
          giphyVisible={gifs.giphyVisible}
          textInputFocused={textInputFocused}
          onUploadStart={add}
          showGifs={showGifs}
        />
        <MentionsTextInput
          attached={media.length > 0 && <PendingMediaStrip media={media} onRemove={remove} />}
          messageInputApiRef={messageInputApiRef}
          // The same input searches for GIFs; the draft stays stored meanwhile.
          mentions={gifs.giphyVisible ? noMentions : mentions}
          onChange={(nextText, nextMentions) => {
            if (gifs.giphyVisible) return gifs.setSearch(nextText)
            setDraft({mentions: nextMentions, text: nextText})
          }}
          onFocusChange={setTextInputFocused}
          onSubmit={gifs.giphyVisible ? () => undefined : submit}
          onTouch={onTouch}
          placeholder={t(placeholder)}
          text={gifs.giphyVisible ? gifs.search : text}
        />
        <FadingPressable
          accessibilityLabel={t('shared:send')}
          aria-disabled={!canSend}
          hitSlop={{bottom: 2, right: 10, top: 2}}
          onPress={submit}
          role="button"
          style={styles.send}
          testID={TestId.Chat_SendButton}
        >
          <Send color={canSend ? NewPalette.secondary.base : NewPalette.grey[500]} size={24} />
        </FadingPressable>
      </View>
      {isDialogNeeded && (
        <AnnouncementDialog onDismiss={closeDialog} onSend={send} visible={isDialogOpen} />
      )}
      <AnnounceIntroduction />
    </View>
  )
}

const styles = StyleSheet.create({
  row: {
    alignItems: 'flex-end',
    flexDirection: 'row',
    gap: StyleConstants.SPACING / 2,
    margin: StyleConstants.SPACING / 2,
  },
  send: {alignItems: 'center', height: 40, justifyContent: 'center', width: 32},
})
