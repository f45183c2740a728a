import {createContext} from 'react'
import type {MessageRecord, PollRecord} from '@/model/chat/chatRecords'
import type {ReactionChoice} from '@/model/chat/reactions/ReactionChoice'

/** Actions that the message list provides to its rows. */
type ConversationActions = {
  clearSelection: () => void
  /** Shows the users who have reacted. */
  onReactionCountLongPress: (message: MessageRecord) => void
  /** Opens the photo viewer at this photo. */
  onImageSelected: (photoId: string) => void
  /** Opens the emoji picker. */
  onMoreEmojiPress: () => void
  onReactionPress: (message: MessageRecord, source: string, choice: ReactionChoice) => void
  onResendMessage: (message: MessageRecord) => void
  /** Opens the emoji picker to replace the quick reaction at this index. */
  onStartReactionChooserEdit: (index: number) => void
  /** Selects the message or opens its photo. If something is selected, clears the selection instead. */
  pressMessage: (message: MessageRecord) => void
  onMessageSelected: (message: MessageRecord, mediaId?: string) => void
  onPollSelected: (poll: PollRecord) => void
}

/** The position of each message by its key; the newest item of the conversation is 1. Used for test ids. */
export const MessageNumbersContext = createContext<ReadonlyMap<string, number>>(new Map())

const doNothing = () => undefined

export const ConversationActionsContext = createContext<ConversationActions>({
  clearSelection: doNothing,
  onReactionCountLongPress: doNothing,
  onImageSelected: doNothing,
  onMoreEmojiPress: doNothing,
  onReactionPress: doNothing,
  onResendMessage: doNothing,
  onStartReactionChooserEdit: doNothing,
  pressMessage: doNothing,
  onMessageSelected: doNothing,
  onPollSelected: doNothing,
})
