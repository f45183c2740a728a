import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useCloseModals} from '@/ui/overlays/layers/modalContext'

/** Opens one of the app's own screens, also from a profile in a window. */
export const useOpenOwnScreen = () => {
  const closeWindows = useCloseModals()
  const navigation = useZorviNavigation()
  return (path: string) => {
    closeWindows()
    navigation.goToDeepLink(path)
  }
}
