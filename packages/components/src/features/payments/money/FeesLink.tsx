import type {StyleProp, TextStyle} from 'react-native'
import {Addresses} from '@/config/settings'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {TextStyles} from '@/ui/look/textStyles'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

/** A link to the help page about platform and processing fees. */
export function FeesLink({color, style}: {color?: string; style?: StyleProp<TextStyle>}) {
  const navigation = useZorviNavigation()
  const {t} = useTranslation()
  return (
    <ZorviTypography
      color={color}
      onPress={() =>
        navigation.goToExternalUri(`${Addresses.website}/help/platform-and-processing-fees`)
      }
      role="link"
      style={[TextStyles.link, style]}
      variant="body2-regular"
    >
      {t('shared:learnMore')}
    </ZorviTypography>
  )
}
