import {useContext, useRef} from 'react'
import {type HostInstance, Keyboard, Platform, Pressable, StyleSheet} from 'react-native'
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

/** In a browser the list cuts off what reaches out of a row's cell. */
const showBeyondCell = (row: HostInstance | null) => {
  const cell = Platform.OS === 'web' && (row as unknown as HTMLElement | null)?.parentElement
  if (!cell) return
  const {contain} = cell.style
  cell.style.contain = 'none'
  return () => {
    cell.style.contain = contain
  }
}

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
      ref={isSelected(row, selection) ? showBeyondCell : undefined}
      style={isSelected(row, selection) && styles.selected}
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

// Its reactions float over the rows beside it.
const styles = StyleSheet.create({selected: {zIndex: 1}})
