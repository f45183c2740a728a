import {useIsFocused} from '@react-navigation/native'
import {useContext, useEffect} from 'react'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {useReadInboxNotificationMutation} from '@/model/notifications/inbox/useReadInboxNotificationMutation'
import type {ThreadListItem} from '../../list/threadListItems'

/** Older ones were there when the conversation opened. */
const latest = 20

/**
 * Whoever has the conversation open needs no news of it in the inbox, nor of being called in it while
 * they look. `items` are newest first.
 */
export const useReadInboxItem = (items: readonly ThreadListItem[]) => {
  const {threadId, userId} = useContext(ChatScreenContext)
  const isFocused = useIsFocused()
  const {mutate: read} = useReadInboxNotificationMutation({userId})
  const lastCall = items
    .slice(0, latest)
    .find(item => item.type === 'message' && (item.mentions?.[userId] || item.flags?.announce))
  const callTime = lastCall?.type === 'message' ? lastCall.createdAt : 0
  useEffect(() => {
    if (isFocused) read({notificationId: `thread_${threadId}`})
  }, [callTime, isFocused, read, threadId])
}
