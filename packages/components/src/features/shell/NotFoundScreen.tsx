import {useEffect} from 'react'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {navigatorRef} from '@/model/navigation/RootNavigation'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {LoadingScreen} from '@/ui/layout/notes/LoadingScreen'

/** A link that leads nowhere leads home. */
export function NotFoundScreen() {
  const navigation = useZorviNavigation()
  useEffect(() => {
    const timer = setTimeout(() => {
      // Back would lead from there to this screen, and home again.
      const isFirst = navigatorRef.getRootState()?.routes.every(({state}) => !state)
      navigation.goToDeepLink(ZorviLinks.Home(), {replace: isFirst})
    }, 100)
    return () => clearTimeout(timer)
  }, [navigation])
  return <LoadingScreen />
}
