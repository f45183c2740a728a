import {useFocusEffect} from '@react-navigation/native'
import {useCallback} from 'react'
import {onReturnToApp} from '@/model/device/onReturnToApp'
import {NotificationsService} from '@/model/notifications/NotificationsService'

/** Removes the device's notifications about a conversation when the user opens it or returns to it. */
export const useClearThreadNotifications = (threadId: string) =>
  useFocusEffect(
    useCallback(() => {
      const clear = () => {
        NotificationsService.removeThreadNotifications(threadId).catch(() => undefined)
      }
      clear()
      const unsubscribe = onReturnToApp(clear)
      return () => {
        unsubscribe()
        // Notifications about mentions also appear while the conversation is open.
        clear()
      }
    }, [threadId]),
  )
