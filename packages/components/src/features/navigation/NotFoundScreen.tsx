import {useEffect} from 'react'
import {LoadingScreen} from './LoadingScreen'
import {useZorviNavigation} from './useZorviNavigation'
import {ZorviLinks} from './ZorviLinks'

/** A link that leads nowhere leads home. */
export function NotFoundScreen() {
  const navigation = useZorviNavigation()
  useEffect(() => {
    const timer = setTimeout(() => navigation.goToDeepLink(ZorviLinks.Home()), 100)
    return () => clearTimeout(timer)
  }, [navigation])
  return <LoadingScreen />
}
