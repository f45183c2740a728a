import {useEffect} from 'react'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {NotificationsService} from '../NotificationsService'
import type {NotificationPermissionsPrompt} from './NotificationPermissionsPrompt'

/** Lets the user read the screen first, in ms. */
const promptDelay = 2000

/** Asks for permission to show notifications, a moment after the screen opens. */
export const useNotificationPrompt = (context: NotificationPermissionsPrompt | undefined) => {
  const dispatch = useAppDispatch()
  useEffect(() => {
    if (!context) return undefined
    const timer = setTimeout(
      () => void dispatch(NotificationsService.requestPermissionsWithPrompt(context)),
      promptDelay,
    )
    return () => clearTimeout(timer)
  }, [context, dispatch])
}
