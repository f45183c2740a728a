import {type ReactNode, useContext} from 'react'
import {Portal} from 'react-native-paper'
import {CarriedContexts} from './carriedContexts'
import {SnackbarDispatchContext, SnackbarStateContext} from './SnackbarContext'
import {SnackbarHosts} from './SnackbarHosts'

/** Draws above the whole screen, with what the content would read where it is placed. */
export function OverlayPortal({children}: {children: ReactNode}) {
  const carry = useContext(CarriedContexts)
  const snackbarState = useContext(SnackbarStateContext)
  const snackbarDispatch = useContext(SnackbarDispatchContext)
  const snackbarHosts = useContext(SnackbarHosts)
  return (
    <Portal>
      <SnackbarStateContext value={snackbarState}>
        <SnackbarDispatchContext value={snackbarDispatch}>
          <SnackbarHosts value={snackbarHosts}>{carry(children)}</SnackbarHosts>
        </SnackbarDispatchContext>
      </SnackbarStateContext>
    </Portal>
  )
}
