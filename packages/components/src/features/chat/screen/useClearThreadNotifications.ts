import {useFocusEffect} from '@react-navigation/native'
import {useCallback} from 'react'
import {NotificationsService} from '../../../model/notifications/NotificationsService'

/** Whoever looks at a conversation needs no notifications of it. */
export const useClearThreadNotifications = (threadId: string) =>
  useFocusEffect(
    useCallback(() => {
      if (threadId) void NotificationsService.removeThreadNotifications(threadId)
    }, [threadId]),
  )
