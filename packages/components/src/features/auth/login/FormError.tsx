import {NewPalette} from '../../../ui/look/palette'
import {ZorviTypography} from '../../../ui/text/ZorviTypography'
import type {TextKey} from '../../../ui/translations/textKeys'
import {useTranslation} from '../../../ui/translations/useTranslation'

/** The one line under a field that says what went wrong. */
export function FormError({textKey}: {textKey?: TextKey}) {
  const {t} = useTranslation()
  if (!textKey) return null
  return (
    <ZorviTypography aria-live="polite" color={NewPalette.error.base} variant="body2-regular">
      {t(textKey)}
    </ZorviTypography>
  )
}
