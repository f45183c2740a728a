import type {ReactNode} from 'react'
import PortalHost from 'react-native-paper/lib/module/components/Portal/PortalHost'

/** Renders all overlays above the screens. */
export const OverlayHost = ({children}: {children: ReactNode}) => (
  <PortalHost>{children}</PortalHost>
)
