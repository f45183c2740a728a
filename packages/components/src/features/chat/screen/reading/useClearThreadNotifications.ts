import {useFocusEffect} from '@react-navigation/native'
import {useCallback} from 'react'
import {AppState} from 'react-native'
import {NotificationsService} from '../../../../model/notifications/NotificationsService'

/** Whoever looks at a conversation, or comes back to it, needs no notifications of it. */
export const useClearThreadNotifications = (threadId: string) =>
  useFocusEffect(
    useCallback(() => {
      const clear = () => {
        NotificationsService.removeThreadNotifications(threadId).catch(() => undefined)
      }
      clear()
      const subscription = AppState.addEventListener('change', state => {
        if (state === 'active') clear()
      })
      return () => {
        subscription.remove()
        // Mentions are shown in an open conversation too.
        clear()
      }
    }, [threadId]),
  )
