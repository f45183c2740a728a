import {StyleSheet, View} from 'react-native'
import {useTranslation} from '@/translations/useTranslation'
import {logoWidth, ZorviLogo} from '@/ui/branding/ZorviLogo'
import {AboveKeyboard} from '@/ui/keyboard/AboveKeyboard'
import {BackButton} from '@/ui/layout/header/BackButton'
import {MobileHeader} from '@/ui/layout/header/MobileHeader'
import {SharedStyles} from '@/ui/layout/SharedStyles'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {GroupSearch} from './GroupSearch'

export function GroupSearchScreen() {
  const {t} = useTranslation()
  return (
    <View style={SharedStyles.screenContainer}>
      <MobileHeader
        center={
          <View style={styles.title}>
            <ZorviLogo color={NewPalette.primary.base} scale={40 / logoWidth} />
            <ZorviTypography numberOfLines={1} role="heading" variant="body1-medium">
              {t('shared:coleader')}
            </ZorviTypography>
          </View>
        }
        left={<BackButton />}
        maxWidth="100%"
      />
      <AboveKeyboard>
        <GroupSearch />
      </AboveKeyboard>
    </View>
  )
}

const styles = StyleSheet.create({
  title: {...ViewStyles.Row, gap: StyleConstants.SPACING / 2, marginLeft: 12},
})
