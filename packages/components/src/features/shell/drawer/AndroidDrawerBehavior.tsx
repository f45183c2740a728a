import {useDrawerStatus} from '@react-navigation/drawer'
import {useIsFocused} from '@react-navigation/native'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useHardwareBack} from '@/ui/overlays/useHardwareBack'

/** On a tab's first screen, Android's back button opens the drawer instead of leaving the app. */
export function AndroidDrawerBehavior() {
  const navigation = useZorviNavigation()
  const isFocused = useIsFocused()
  const isDrawerOpen = useDrawerStatus() === 'open'
  useHardwareBack(isFocused && !isDrawerOpen, () => navigation.openDrawer())
  return null
}
