import {createContext} from 'react'
import type {MessageRecord, PollRecord} from '@/model/chat/chatRecords'
import type {ReactionChoice} from '@/model/chat/reactions/ReactionChoice'

/** What the rows of a conversation ask of it. */
type ConversationActions = {
  clearSelection: () => void
  /** Shows who has reacted. */
  onReactionCountLongPress: (message: MessageRecord) => void
  /** Opens the viewer at a photo. */
  onImageSelected: (photoId: string) => void
  /** Opens the whole keyboard of emoji. */
  onMoreEmojiPress: () => void
  onReactionPress: (message: MessageRecord, source: string, choice: ReactionChoice) => void
  onResendMessage: (message: MessageRecord) => void
  /** Opens the keyboard of emoji to put another one in this place of the quick reactions. */
  onStartReactionChooserEdit: (index: number) => void
  /** A press on a row: selects it, or lets go of the selected one. */
  pressMessage: (message: MessageRecord) => void
  onMessageSelected: (message: MessageRecord, mediaId?: string) => void
  onPollSelected: (poll: PollRecord) => void
}

/** The messages by their keys, counted from the newest line of the conversation, which is 1. */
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
