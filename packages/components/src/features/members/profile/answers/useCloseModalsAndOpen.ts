import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useCloseModals} from '@/ui/overlays/layers/modalContext'

/** Opens a deep link after closing all modals, which would cover the new screen. */
export const useCloseModalsAndOpen = () => {
  const closeModals = useCloseModals()
  const navigation = useZorviNavigation()
  return (path: string) => {
    closeModals()
    navigation.goToDeepLink(path)
  }
}
