import {StyleSheet, View} from 'react-native'
import phone from '@/assets/phone.png'
import {useTranslation} from '@/translations/useTranslation'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviImage} from '@/ui/media/ZorviImage'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

/** Describes the mobile app to users of the web app. */
export function DownloadZorviApp() {
  const {t} = useTranslation()
  return (
    <View style={styles.column}>
      <ZorviTypography role="heading" variant="title2-semibold">
        {t('installApps:getZorviApp')}
      </ZorviTypography>
      <ZorviTypography>{t('installApps:getZorviAppDescription')}</ZorviTypography>
      <View style={styles.picture}>
        <ZorviImage resizeMode="contain" source={phone} style={styles.phone} />
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  column: {flexGrow: 1, gap: StyleConstants.SPACING},
  phone: {height: 370, width: 180},
  picture: ViewStyles.Centered,
})
