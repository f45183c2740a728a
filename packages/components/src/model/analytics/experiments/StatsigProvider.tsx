/*
 * Renders its children unchanged and hands over the active user's id after the first render and
 * whenever the id changes.
 */
import {type ReactNode, useEffect} from 'react'
import {useSelector} from 'react-redux'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {AppStatsigClient} from '../AppLoggingService'

/** Passes the signed-in user to Statsig. */
export function StatsigProvider({children}: {children?: ReactNode}) {
  const userId = useSelector(selectActiveUserId)
  useEffect(() => AppStatsigClient.setUserId(userId), [userId])
  return children
}
