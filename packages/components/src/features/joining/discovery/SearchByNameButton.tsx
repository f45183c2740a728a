import Search from 'lucide-react-native/icons/search'
import {View} from 'react-native'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewPalette} from '@/ui/look/palette'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {searchBoxStyles} from './searchBoxStyles'

export function SearchByNameButton({onPress}: {onPress: () => void}) {
  const {t} = useTranslation()
  return (
    <FadingPressable onPress={onPress} role="button" style={searchBoxStyles.box}>
      <View style={searchBoxStyles.content}>
        <Search color={NewPalette.grey[500]} size={16} />
        <ZorviTypography
          color={NewPalette.grey[500]}
          maxFontSizeMultiplier={1.4}
          numberOfLines={1}
          style={searchBoxStyles.label}
        >
          {t('groupDiscovery:searchByName')}
        </ZorviTypography>
      </View>
    </FadingPressable>
  )
}
