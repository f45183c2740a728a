import {useTranslation} from '@/translations/useTranslation'
import {NewPalette} from '@/ui/look/palette'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

/** Shown in place of an answer that the signed-in user hasn't given yet. */
export function AddResponseLink({onPress}: {onPress: () => void}) {
  const {t} = useTranslation()
  return (
    <ZorviTypography color={NewPalette.secondary.base} onPress={onPress} role="link">
      {t('userProfile:addResponse')}
    </ZorviTypography>
  )
}
