import {getWaitlistInfo} from '@/model/registration/registrationRules'
import {useTranslation} from '@/translations/useTranslation'
import {NewPalette} from '@/ui/look/palette'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {useRegistrationFlow} from './RegistrationFlowContext'

/** Shown to confirmed attendees whose changes would put them on the waitlist. */
export function PlaceLossWarning() {
  const {state} = useRegistrationFlow()
  const {t} = useTranslation()
  if (!getWaitlistInfo(state)?.losesPlace) return null
  return (
    <ZorviTypography color={NewPalette.error.base} role="alert" variant="body2-medium">
      {t('events:waitlistLosesPlace')}
    </ZorviTypography>
  )
}
