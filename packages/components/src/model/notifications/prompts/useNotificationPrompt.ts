import {useEffect} from 'react'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {NotificationsService} from '../NotificationsService'
import type {NotificationPermissionsPrompt} from './NotificationPermissionsPrompt'

/** Milliseconds in which somebody first reads what they came for. */
const pause = 2000

/** Asks whether the app may tell of new messages. */
export const useNotificationPrompt = (context: NotificationPermissionsPrompt | undefined) => {
  const dispatch = useAppDispatch()
  useEffect(() => {
    if (!context) return undefined
    const timer = setTimeout(
      () => void dispatch(NotificationsService.requestPermissionsWithPrompt(context)),
      pause,
    )
    return () => clearTimeout(timer)
  }, [context, dispatch])
}
