import {type ReactNode, useContext} from 'react'
import {Portal} from 'react-native-paper'
import {PortalContext} from 'react-native-paper/lib/module/components/Portal/PortalHost'
import {AboveScreensContext} from './layers/AboveScreens'
import {useTopLayer} from './layers/modalLayers'
import {OverlayContexts} from './layers/overlayContexts'
import {SnackbarDispatchContext, SnackbarStateContext} from './snackbar/SnackbarContext'
import {SnackbarHosts} from './snackbar/SnackbarHosts'

/** Renders its children above the whole screen, with the contexts of the place where it is used. */
export function OverlayPortal({children}: {children: ReactNode}) {
  const isAboveScreens = useContext(AboveScreensContext)
  const topLayer = useTopLayer()
  const wrapContent = useContext(OverlayContexts)
  const snackbarState = useContext(SnackbarStateContext)
  const snackbarDispatch = useContext(SnackbarDispatchContext)
  const snackbarHosts = useContext(SnackbarHosts)
  const portal = (
    <Portal>
      <SnackbarStateContext value={snackbarState}>
        <SnackbarDispatchContext value={snackbarDispatch}>
          <SnackbarHosts value={snackbarHosts}>{wrapContent(children)}</SnackbarHosts>
        </SnackbarDispatchContext>
      </SnackbarStateContext>
    </Portal>
  )
  if (!isAboveScreens || !topLayer) return portal
  return (
    <PortalContext key={topLayer.id} value={topLayer.host}>
      {portal}
    </PortalContext>
  )
}
