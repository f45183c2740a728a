import {useContext, useState} from 'react'
import {useStore} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import type {MessageRecord} from '@/model/chat/chatRecords'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import type {ReactionChoice} from '@/model/chat/reactions/ReactionChoice'
import {
  MessageReactionsSelector,
  type ReactionsRootState,
} from '@/model/chat/reactions/reactionsSelectors'
import {EmojiPicker, type EmojiSelection} from '@/ui/emoji/EmojiPicker'
import {useDefaultEmoji} from '@/ui/emoji/useDefaultEmoji'
import {useDefaultEmojiTone} from '../../reactions/controls/useDefaultEmojiTone'

type PickerState = {isOpen: boolean; replacedIndex?: number}

/** State of the emoji picker, which adds a reaction or replaces a quick reaction. */
export const useEmojiPicker = () => {
  const logger = useLoggingService()
  const [state, setState] = useState<PickerState>({isOpen: false})
  return {
    ...state,
    close: () => setState({isOpen: false}),
    open: (replacedIndex?: number) => {
      const event =
        replacedIndex === undefined
          ? AnalyticsEvent.Reactions_MoreEmoji_Pressed
          : AnalyticsEvent.Reactions_StartChooserEdit
      logger.logEvent(event, {context: 'chat'})
      setState({isOpen: true, replacedIndex})
    },
  }
}

type PickerProps = {
  /** The selected message. */
  message?: MessageRecord
  onPick: (message: MessageRecord, source: string, choice: ReactionChoice) => void
  picker: ReturnType<typeof useEmojiPicker>
}

export function ReactionEmojiPicker({message, onPick, picker}: PickerProps) {
  const store = useStore<ReactionsRootState>()
  const {threadId, userId} = useContext(ChatScreenContext)
  const [tone, setTone] = useDefaultEmojiTone()
  const [, setDefaults] = useDefaultEmoji()
  const {close, isOpen, replacedIndex} = picker

  const pick = (selection: EmojiSelection) => {
    if (!message) return
    if (selection.toneEnabled) setTone(selection.tone)
    if (replacedIndex === undefined) {
      const currentReactions =
        MessageReactionsSelector(store.getState(), threadId, message.key ?? '') ?? {}
      const isActive = Object.values(currentReactions).some(
        reaction => reaction.userId === userId && reaction.symbol === selection.symbol,
      )
      onPick(message, 'emoji-dialog', {...selection, isActive})
    } else setDefaults(defaults => defaults.with(replacedIndex, selection.symbol))
    close()
  }

  return (
    <EmojiPicker
      defaultTone={tone}
      onDismiss={close}
      onSelect={pick}
      saveRecentSelection={replacedIndex === undefined}
      visible={isOpen}
    />
  )
}
