import Send from 'lucide-react-native/icons/send'
import {type Ref, useContext} from 'react'
import {
  Keyboard,
  Pressable,
  StyleSheet,
  TextInput,
  type TextInputInstance,
  View,
} from 'react-native'
import {touchRoom} from '../../../ui/buttons/touchRoom'
import {NewPalette} from '../../../ui/look/palette'
import {StyleConstants} from '../../../ui/look/styleConstants'
import {TextStyles} from '../../../ui/look/textStyles'
import {ZorviDialog} from '../../../ui/overlays/ZorviDialog'
import {useZorviDialogState} from '../../../ui/overlays/useZorviDialogState'
import {TestId} from '../../../ui/testIds/TestId'
import type {TextKey} from '../../../ui/translations/textKeys'
import {useTranslation} from '../../../ui/translations/useTranslation'
import {
  MessageFlags,
  type MessageFlagsRecord,
  type MessageMentions,
  type MessageRecord,
} from '../chatRecords'
import {ChatTexts} from '../englishTexts'
import {ChatScreenContext} from '../screen/ChatScreenContext'
import {
  THREAD_TYPE_ANNOUNCEMENT,
  THREAD_TYPE_DIRECT,
  THREAD_TYPE_GROUP,
  THREAD_TYPE_SUPPORT,
} from '../threadTypes'
import {ReplyPreview} from './ReplyPreview'
import {useDraft} from './useDraft'

export type MessageInputProps = {
  clearReplyToMessage: () => void
  inputRef?: Ref<TextInputInstance>
  onSendPress: (text: string, mentions: MessageMentions, flags: MessageFlagsRecord) => void
  /** The person turns to writing. */
  onTouch: () => void
  /** What is being answered. */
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
  inputRef,
  onSendPress,
  onTouch,
  replyToMessage,
}: MessageInputProps) {
  const {t} = useTranslation()
  const {threadId, threadType} = useContext(ChatScreenContext)
  const [text, setText] = useDraft(threadId)
  const [isAsking, ask, stopAsking] = useZorviDialogState()
  const canSend = text.trim() !== ''

  const send = (flags: MessageFlagsRecord = {}) => {
    if (!canSend) return
    setText('')
    onSendPress(text, {}, flags)
  }
  const submit = () => {
    if (threadType !== THREAD_TYPE_ANNOUNCEMENT) return send()
    Keyboard.dismiss()
    ask()
  }

  return (
    <View>
      {replyToMessage && <ReplyPreview message={replyToMessage} onClose={clearReplyToMessage} />}
      <View style={styles.row}>
        <TextInput
          accessibilityLabel={t(placeholders[threadType] ?? 'topics:sendMessage')}
          multiline
          numberOfLines={1}
          onChangeText={setText}
          onTouchStart={onTouch}
          placeholder={t(placeholders[threadType] ?? 'topics:sendMessage')}
          placeholderTextColor={NewPalette.grey[500]}
          ref={inputRef}
          style={styles.input}
          testID={TestId.Chat_MessageInput}
          value={text}
        />
        <Pressable
          accessibilityLabel={ChatTexts.send}
          onPress={submit}
          role="button"
          style={touchRoom(StyleConstants.SPACING / 2)}
          testID={TestId.Chat_SendButton}
        >
          <Send color={canSend ? NewPalette.secondary.base : NewPalette.grey[500]} size={24} />
        </Pressable>
        <ZorviDialog
          actions={[
            {
              color: NewPalette.secondary.base,
              label: t('topics:inAppOnly'),
              onPress: () => send({[MessageFlags.SUPPRESS_ANNOUNCEMENT_EMAIL]: true}),
            },
            {label: t('topics:inAppAndEmail'), onPress: () => send()},
          ]}
          body={t('topics:sendAnnouncementConfirmationBody')}
          onDismiss={stopAsking}
          title={t('topics:sendAnnouncementConfirmationTitle')}
          visible={isAsking}
        />
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  input: {
    ...TextStyles.body1,
    borderColor: NewPalette.grey[200],
    borderRadius: StyleConstants.ROUNDNESS,
    borderWidth: 1,
    flex: 1,
    maxHeight: 160,
    padding: 10,
  },
  row: {
    alignItems: 'flex-end',
    flexDirection: 'row',
    gap: StyleConstants.SPACING / 2,
    padding: StyleConstants.SPACING / 2,
  },
})
