import {type ReactNode, useEffect} from 'react'
import {useSelector} from 'react-redux'
import {AppStatsigClient} from './AppLoggingService'
import {selectSignedInUserId} from './ownState'

/** Tells the feature-flag service who uses the app. */
export function StatsigProvider({children}: {children?: ReactNode}) {
  const userId = useSelector(selectSignedInUserId)
  useEffect(() => AppStatsigClient.setUserId(userId), [userId])
  return children
}
