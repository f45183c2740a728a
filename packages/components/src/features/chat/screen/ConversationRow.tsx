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

/** On web, the `contain` style of LegendList's cells clips the reaction bar, which overflows its cell. */
const allowOverflow = (row: HostInstance | null) => {
  const cell = Platform.OS === 'web' && (row as unknown as HTMLElement | null)?.parentElement
  if (!cell) return
  const {contain} = cell.style
  cell.style.contain = 'none'
  return () => {
    cell.style.contain = contain
  }
}

/** A row of the conversation. A press next to the bubble clears the selection. */
export function ConversationRow({row, selection}: {row: ThreadRow; selection: Selection}) {
  const {clearSelection} = useContext(ConversationActionsContext)
  const {threadId} = useContext(ChatScreenContext)
  // If the bubble moves away during a press, browsers also fire `onPress` on the row.
  const hasPressStarted = useRef(false)
  const handlePress = () => {
    if (!hasPressStarted.current) return
    hasPressStarted.current = false
    Keyboard.dismiss()
    clearSelection()
  }
  return (
    <Pressable
      accessible={false}
      onPress={handlePress}
      onPressIn={() => (hasPressStarted.current = true)}
      ref={isSelected(row, selection) ? allowOverflow : undefined}
      style={isSelected(row, selection) && styles.selected}
      tabIndex={-1}
    >
      {renderContent(row, selection, threadId)}
    </Pressable>
  )
}

const renderContent = (row: ThreadRow, selection: Selection, threadId: string) => {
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

// The reaction bar overlaps the next row.
const styles = StyleSheet.create({selected: {zIndex: 1}})
