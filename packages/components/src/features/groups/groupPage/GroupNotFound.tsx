import {StyleSheet, View} from 'react-native'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {balancedLines} from '@/ui/text/balancedLines'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

/** Shown when a link leads to a group that doesn't exist or was deleted. */
export function GroupNotFound() {
  const {goToMarketplaceBrowse} = useZorviNavigation()
  const {t} = useTranslation()
  return (
    <View style={styles.screen}>
      <ZorviTypography align="center" role="heading" variant="title1-semibold">
        {t('groupDiscovery:notFound')}
      </ZorviTypography>
      <ZorviTypography align="center" style={[balancedLines, styles.text]}>
        {t('groupDiscovery:notFoundBody')}
      </ZorviTypography>
      <NewZorviButton
        label={t('groupDiscovery:discoverGroups')}
        onPress={() => goToMarketplaceBrowse()}
        size="medium"
      />
    </View>
  )
}

const styles = StyleSheet.create({
  screen: {...ViewStyles.Centered, flex: 1, gap: StyleConstants.SPACING, padding: 32},
  text: {maxWidth: 400},
})
