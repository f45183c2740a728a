import {NewPalette} from '@/ui/look/palette'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

/** A hint about the consequences of the current choice. Screen readers announce it. */
export const Hint = ({children}: {children: string}) => (
  <ZorviTypography color={NewPalette.grey[500]} role="status" variant="body2-regular">
    {children}
  </ZorviTypography>
)
