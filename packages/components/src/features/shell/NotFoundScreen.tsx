import {useEffect} from 'react'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {navigatorRef} from '@/model/navigation/RootNavigation'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {LoadingScreen} from '@/ui/layout/notes/LoadingScreen'

/** Unknown links lead to Home. */
export function NotFoundScreen() {
  const navigation = useZorviNavigation()
  useEffect(() => {
    const timer = setTimeout(() => {
      // Otherwise, going back from Home would lead to this screen, and from here to Home again.
      const isFirst = navigatorRef.getRootState()?.routes.every(({state}) => !state)
      navigation.goToDeepLink(ZorviLinks.Home(), {replace: isFirst})
    }, 100)
    return () => clearTimeout(timer)
  }, [navigation])
  return <LoadingScreen />
}
