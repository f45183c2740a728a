import {useState} from 'react'
import type {MessageRecord, PollRecord} from '@/model/chat/chatRecords'

export type Selection = {
  mediaId: string
  messageId: string
  pollId: string
  showReactionsListForMessage: boolean
}

const nothing: Selection = {
  mediaId: '',
  messageId: '',
  pollId: '',
  showReactionsListForMessage: false,
}

/** The message or poll whose actions are shown, and the message that is being answered. */
export const useSelection = () => {
  const [selection, setSelection] = useState(nothing)
  const [replyToId, setReplyToId] = useState('')

  const select = (next: Partial<Selection>) => {
    setSelection({...nothing, ...next})
    if (next.messageId) setReplyToId('')
  }
  return {
    clearSelection: () => setSelection(nothing),
    onReactionCountLongPress: ({key = ''}: MessageRecord) =>
      select({messageId: key, showReactionsListForMessage: true}),
    replyTo: (messageId: string) => {
      setSelection(nothing)
      setReplyToId(messageId)
    },
    replyToId,
    onMessageSelected: ({key = ''}: MessageRecord, mediaId = '') =>
      select({mediaId, messageId: key}),
    onPollSelected: ({id = ''}: PollRecord) => select({pollId: id}),
    selection,
  }
}
