import {StyleSheet, View} from 'react-native'
import {useTranslation} from '../../../translations/useTranslation'
import {BackButton} from '../../../ui/layout/header/BackButton'
import {MobileHeader} from '../../../ui/layout/header/MobileHeader'
import {NewPalette} from '../../../ui/look/palette'
import {MemberRoles} from './MemberRoles'

export function MemberRolesScreen() {
  const {t} = useTranslation()
  return (
    <View style={styles.screen}>
      <MobileHeader left={<BackButton />} title={t('roles:title')} underline />
      <MemberRoles />
    </View>
  )
}

const styles = StyleSheet.create({screen: {backgroundColor: NewPalette.bg, flex: 1}})
