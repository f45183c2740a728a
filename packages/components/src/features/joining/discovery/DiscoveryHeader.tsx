import {Text, View} from 'react-native'
import {TranslatedMarkup} from '@/translations/TranslatedMarkup'
import {NewPalette} from '@/ui/look/palette'
import {DiscoveryStyles} from './DiscoveryStyles'

type DiscoveryHeaderProps = {
  name: string
  textKey: 'groupDiscovery:groupsNamedX' | 'groupDiscovery:groupsNearX'
}

/** Names the search text or place that the groups below match. */
export function DiscoveryHeader({name, textKey}: DiscoveryHeaderProps) {
  return (
    <View style={DiscoveryStyles.headerContainer}>
      <Text role="heading" style={DiscoveryStyles.headerText}>
        <TranslatedMarkup
          components={{bold: <Text style={{color: NewPalette.fg, fontWeight: 'bold'}} />}}
          i18nKey={textKey}
          values={{name}}
        />
      </Text>
    </View>
  )
}
