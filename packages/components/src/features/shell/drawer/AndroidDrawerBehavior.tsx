import {useDrawerStatus} from '@react-navigation/drawer'
import {useIsFocused} from '@react-navigation/native'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {ScreenInViewContext} from '@/ui/overlays/layers/screenInView'
import {useHardwareBack} from '@/ui/overlays/useHardwareBack'

/** On a tab's first screen, Android's back button opens the drawer instead of leaving the app. */
export function AndroidDrawerBehavior() {
  const isFocused = useIsFocused()
  // The tabs may load, and register their handler, while the drawer is already open.
  const isDrawerOpen = useDrawerStatus() === 'open'
  return (
    <ScreenInViewContext value={isFocused && !isDrawerOpen}>
      <OpenDrawerOnBack />
    </ScreenInViewContext>
  )
}

function OpenDrawerOnBack() {
  const navigation = useZorviNavigation()
  // Always on, because the newest handler runs first, such as that of a search on the screen.
  useHardwareBack(true, () => navigation.openDrawer())
  return null
}
