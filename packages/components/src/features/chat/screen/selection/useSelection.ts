import {useState} from 'react'
import type {MessageRecord, PollRecord} from '@/model/chat/chatRecords'

export type Selection = {
  mediaId: string
  messageId: string
  pollId: string
  showReactionsListForMessage: boolean
}

export const noSelection: Selection = {
  mediaId: '',
  messageId: '',
  pollId: '',
  showReactionsListForMessage: false,
}

/** The selected message or poll, and the message that the user replies to. */
export const useSelection = () => {
  const [selection, setSelection] = useState(noSelection)
  const [replyToId, setReplyToId] = useState('')

  const select = (next: Partial<Selection>) => {
    setSelection({...noSelection, ...next})
    if (next.messageId) setReplyToId('')
  }
  return {
    clearSelection: () => setSelection(noSelection),
    onReactionCountLongPress: ({key = ''}: MessageRecord) =>
      select({messageId: key, showReactionsListForMessage: true}),
    replyTo: (messageId: string) => {
      setSelection(noSelection)
      setReplyToId(messageId)
    },
    replyToId,
    onMessageSelected: ({key = ''}: MessageRecord, mediaId = '') =>
      select({mediaId, messageId: key}),
    onPollSelected: ({id = ''}: PollRecord) => select({pollId: id}),
    selection,
  }
}
