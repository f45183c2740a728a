import {NewPalette} from '@/ui/look/palette'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

/** What follows from what the host has just chosen. */
export const Note = ({children}: {children: string}) => (
  <ZorviTypography color={NewPalette.grey[500]} role="status" variant="body2-regular">
    {children}
  </ZorviTypography>
)
