import {useIsFocused} from '@react-navigation/native'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {ScreenInViewContext} from '@/ui/overlays/layers/screenInView'
import {useHardwareBack} from '@/ui/overlays/useHardwareBack'

/** On a tab's first screen, Android's back button opens the drawer instead of leaving the app. */
export const AndroidDrawerBehavior = () => (
  <ScreenInViewContext value={useIsFocused()}>
    <OpenDrawerOnBack />
  </ScreenInViewContext>
)

function OpenDrawerOnBack() {
  const navigation = useZorviNavigation()
  // Always on, because the newest handler runs first: that of the open drawer, or of a search on the screen.
  useHardwareBack(true, () => navigation.openDrawer())
  return null
}
