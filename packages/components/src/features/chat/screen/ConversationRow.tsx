import {useContext} from 'react'
import {Keyboard, Pressable} from 'react-native'
import {MessageContainer} from '../bubbles/MessageContainer'
import type {ThreadRow} from '../list/rows'
import {ThreadUpdateText} from '../updates/ThreadUpdateText'
import {ChatScreenContext} from './ChatScreenContext'
import {ConversationActionsContext} from './ConversationActions'
import type {Selection} from './useSelection'

/** One line of the conversation. A press beside what it shows lets go of what is selected. */
export function ConversationRow({row, selection}: {row: ThreadRow; selection: Selection}) {
  const {clearSelection} = useContext(ConversationActionsContext)
  const turnAway = () => {
    Keyboard.dismiss()
    clearSelection()
  }
  return (
    <Pressable accessible={false} onPress={turnAway} tabIndex={-1}>
      <RowContent row={row} selection={selection} />
    </Pressable>
  )
}

function RowContent({row, selection}: {row: ThreadRow; selection: Selection}) {
  const {threadId} = useContext(ChatScreenContext)
  const {isFirstUnread, item, showSender, showTimestamp} = row
  switch (item.type) {
    case 'message': {
      const isSelected = selection.messageId !== '' && selection.messageId === item.key
      return (
        <MessageContainer
          isSelected={isSelected}
          message={item}
          showLastReadMessage={isFirstUnread}
          showReactionsMenu={isSelected && !selection.areReactionsListed}
          showSender={showSender}
          showTimestamp={showTimestamp}
        />
      )
    }
    case 'poll':
      return null
    case 'update':
      return (
        <ThreadUpdateText showTimestamp={showTimestamp} threadId={threadId} threadUpdate={item} />
      )
  }
}
