import {NewPalette} from '@/ui/look/palette'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

/** Heads a part of the editor, and says what it is for. */
export const SectionIntro = ({help, title}: {help: string; title: string}) => (
  <>
    <ZorviTypography role="heading" variant="title2-semibold">
      {title}
    </ZorviTypography>
    <ZorviTypography color={NewPalette.grey[500]} variant="body2-regular">
      {help}
    </ZorviTypography>
  </>
)
