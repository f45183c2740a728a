import {useState} from 'react'
import type {MessageRecord, PollRecord} from '../chatRecords'

export type Selection = {
  areReactionsListed: boolean
  mediaId: string
  messageId: string
  pollId: string
}

const nothing: Selection = {areReactionsListed: false, mediaId: '', messageId: '', pollId: ''}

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
      select({areReactionsListed: true, messageId: key}),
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
