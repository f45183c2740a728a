import {useEffect} from 'react'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {LoadingScreen} from '@/ui/layout/notes/LoadingScreen'

/** A link that leads nowhere leads home. */
export function NotFoundScreen() {
  const navigation = useZorviNavigation()
  useEffect(() => {
    const timer = setTimeout(() => navigation.goToDeepLink(ZorviLinks.Home()), 100)
    return () => clearTimeout(timer)
  }, [navigation])
  return <LoadingScreen />
}
