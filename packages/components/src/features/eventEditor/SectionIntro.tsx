import {NewPalette} from '@/ui/look/palette'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

/** Heading and help text of a section of the editor. */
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
