import {useContext, useRef} from 'react'
import {Keyboard, Pressable} from 'react-native'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {ConversationActionsContext} from '../bubbles/ConversationActions'
import {MessageContainer} from '../bubbles/MessageContainer'
import type {ThreadRow} from '../list/rows'
import {ChatPoll} from '../polls/ChatPoll'
import {ThreadUpdateText} from '../updates/ThreadUpdateText'
import type {Selection} from './selection/useSelection'

export const isSelected = ({item}: ThreadRow, {messageId, pollId}: Selection) =>
  (item.type === 'message' && messageId !== '' && messageId === item.key) ||
  (item.type === 'poll' && pollId !== '' && pollId === item.id)

/** One line of the conversation. A press beside what it shows lets go of what is selected. */
export function ConversationRow({row, selection}: {row: ThreadRow; selection: Selection}) {
  const {clearSelection} = useContext(ConversationActionsContext)
  const {threadId} = useContext(ChatScreenContext)
  // A browser counts a press for the row too if the bubble moved away under the finger.
  const isOwnPress = useRef(false)
  const turnAway = () => {
    if (!isOwnPress.current) return
    isOwnPress.current = false
    Keyboard.dismiss()
    clearSelection()
  }
  return (
    <Pressable
      accessible={false}
      onPress={turnAway}
      onPressIn={() => (isOwnPress.current = true)}
      tabIndex={-1}
    >
      {drawContent(row, selection, threadId)}
    </Pressable>
  )
}

const drawContent = (row: ThreadRow, selection: Selection, threadId: string) => {
  const {isFirstUnread, item, showSender, showTimestamp} = row
  switch (item.type) {
    case 'message':
      return (
        <MessageContainer
          isSelected={isSelected(row, selection)}
          message={item}
          showLastReadMessage={isFirstUnread}
          showReactionsMenu={isSelected(row, selection) && !selection.showReactionsListForMessage}
          showSender={showSender}
          showTimestamp={showTimestamp}
        />
      )
    case 'poll':
      return (
        <ChatPoll
          isSelected={isSelected(row, selection)}
          poll={item}
          showTimestamp={showTimestamp}
        />
      )
    case 'update':
      return (
        <ThreadUpdateText showTimestamp={showTimestamp} threadId={threadId} threadUpdate={item} />
      )
  }
}
