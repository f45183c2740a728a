import {useIsFocused} from '@react-navigation/native'
import {useContext, useEffect} from 'react'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {useIsInForeground} from '@/model/device/useIsInForeground'
import {useReadInboxNotificationMutation} from '@/model/notifications/inbox/useReadInboxNotificationMutation'
import type {ThreadListItem} from '../../list/threadListItems'

/** Only the newest items are checked for mentions; older ones were already there. */
const maxCheckedItems = 20

/**
 * Marks the conversation's inbox item as read when the user opens the conversation or returns to it, and again
 * when they are mentioned in it meanwhile. `items` are newest first.
 */
export const useMarkInboxItemRead = (items: readonly ThreadListItem[]) => {
  const {threadId, userId} = useContext(ChatScreenContext)
  const isFocused = useIsFocused()
  // In the background, a mention would count as read on all devices although the user hasn't seen it.
  const isVisible = useIsInForeground() && isFocused
  const {mutate: markRead} = useReadInboxNotificationMutation({userId})
  const lastMention = items
    .slice(0, maxCheckedItems)
    .find(item => item.type === 'message' && (item.mentions?.[userId] || item.flags?.announce))
  const lastMentionAt = lastMention?.type === 'message' ? lastMention.createdAt : 0
  useEffect(() => {
    if (isVisible) markRead({notificationId: `thread_${threadId}`})
  }, [lastMentionAt, isVisible, markRead, threadId])
}
