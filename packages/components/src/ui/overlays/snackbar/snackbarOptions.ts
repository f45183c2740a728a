import type {RefObject} from 'react'
import type {HostInstance} from 'react-native'
import type {PureDismissableTipProps} from '@/ui/tips/PureDismissableTip'

/** One message card; inputs of the tip card that draws it may ride along. */
export type SnackbarOptions = Omit<PureDismissableTipProps, 'closed' | 'onLayout' | 'setClosed'> & {
  /** The card stands next to this element instead of at the window's edge. */
  anchorRef?: RefObject<HostInstance | null>
  /** Anything but a number from 0 keeps the card until it is closed or replaced. */
  autoDismissTimeoutMs?: number | null
  /** Distance from the edge or the anchor. */
  offset?: number
  /** The card closed through its time or its cross; not when it was replaced or cleared. */
  onCompleted?: () => void
  position?: 'bottom' | 'top'
}
