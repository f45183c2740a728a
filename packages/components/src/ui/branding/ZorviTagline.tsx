import {StyleSheet} from 'react-native'
import {Addresses} from '@/config/settings'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {Spacer} from '@/ui/layout/Spacer'
import {NewPalette} from '@/ui/look/palette'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {AnalyticsUtils} from './AnalyticsUtils'
import {ZorviLogo} from './ZorviLogo'

/** Links to the product's website; `context` is sent along as the screen that the visitor comes from. */
export function ZorviTagline({context}: {context: string}) {
  const {t} = useTranslation()
  const navigation = useZorviNavigation()

  const openWebsite = () => {
    const address = AnalyticsUtils.mergeTrackingParamsIntoUrl(Addresses.website, {
      utmContentFirstSeen: context,
      utmMediumFirstSeen: 'referral',
      utmSourceFirstSeen: 'zorvi',
    })
    navigation.goToExternalUri(address)
  }

  return (
    <FadingPressable onPress={openWebsite} role="link" style={styles.row}>
      <ZorviLogo scale={0.12} />
      <Spacer size={8} />
      <ZorviTypography color={NewPalette.grey[500]} style={styles.text} variant="body2-regular">
        {t('brand:tagline')}
      </ZorviTypography>
    </FadingPressable>
  )
}

const styles = StyleSheet.create({
  row: {...ViewStyles.Row, justifyContent: 'center'},
  text: {flexShrink: 1, textDecorationLine: 'underline'},
})
