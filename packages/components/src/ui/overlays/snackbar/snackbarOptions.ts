import type {RefObject} from 'react'
import type {HostInstance} from 'react-native'
import type {PureDismissableTipProps} from '@/ui/tips/PureDismissableTip'

/** A snackbar. It also accepts the options of the tip card that renders it. */
export type SnackbarOptions = Omit<PureDismissableTipProps, 'closed' | 'onLayout' | 'setClosed'> & {
  /** Shows the snackbar next to this element instead of at the edge of the window. */
  anchorRef?: RefObject<HostInstance | null>
  /** null or a negative number: stays until it is closed or replaced. */
  autoDismissTimeoutMs?: number | null
  /** Distance from the edge or from `anchorRef`. */
  offset?: number
  /** Called when the snackbar times out or the user closes it, but not when it is replaced or cleared. */
  onCompleted?: () => void
  position?: 'bottom' | 'top'
}
