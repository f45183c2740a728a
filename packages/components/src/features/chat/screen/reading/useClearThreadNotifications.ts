import {useFocusEffect} from '@react-navigation/native'
import {useCallback} from 'react'
import {onReturnToApp} from '@/model/device/onReturnToApp'
import {NotificationsService} from '@/model/notifications/NotificationsService'

/** Whoever looks at a conversation, or comes back to it, needs no notifications of it. */
export const useClearThreadNotifications = (threadId: string) =>
  useFocusEffect(
    useCallback(() => {
      const clear = () => {
        NotificationsService.removeThreadNotifications(threadId).catch(() => undefined)
      }
      clear()
      const stop = onReturnToApp(clear)
      return () => {
        stop()
        // Mentions are shown in an open conversation too.
        clear()
      }
    }, [threadId]),
  )
