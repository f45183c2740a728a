import {Platform, StyleSheet, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {useTranslation} from '@/translations/useTranslation'
import {ZorviLogo} from '@/ui/branding/ZorviLogo'
import {KeyboardAvoidingView} from '@/ui/keyboard/keyboardViews'
import {BackButton} from '@/ui/layout/header/BackButton'
import {MobileHeader} from '@/ui/layout/header/MobileHeader'
import {SharedStyles} from '@/ui/layout/SharedStyles'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {GroupSearch} from './GroupSearch'

export function GroupSearchScreen() {
  const {t} = useTranslation()
  const {bottom, top} = useSafeAreaInsets()
  return (
    <View style={SharedStyles.screenContainer}>
      <MobileHeader
        center={
          <View style={styles.title}>
            <ZorviLogo scale={40 / 212} />
            <ZorviTypography numberOfLines={1} role="heading" variant="body1-medium">
              {t('shared:coleader')}
            </ZorviTypography>
          </View>
        }
        left={<BackButton />}
        maxWidth="100%"
      />
      <KeyboardAvoidingView
        behavior="padding"
        keyboardVerticalOffset={
          Platform.OS === 'web' ? 0 : StyleConstants.MOBILE_HEADER_HEIGHT + top - bottom
        }
        style={[styles.area, {paddingBottom: bottom}]}
      >
        <GroupSearch />
      </KeyboardAvoidingView>
    </View>
  )
}

const styles = StyleSheet.create({
  area: {flex: 1},
  title: {...ViewStyles.Row, gap: StyleConstants.SPACING / 2, marginLeft: 12},
})
