import {useRoute} from '@react-navigation/native'
import {StyleSheet, View} from 'react-native'
import type {RouteOf} from '../../../model/navigation/screenTable'
import {useTranslation} from '../../../translations/useTranslation'
import {BackButton} from '../../../ui/layout/header/BackButton'
import {MobileHeader} from '../../../ui/layout/header/MobileHeader'
import {NewPalette} from '../../../ui/look/palette'
import {GroupAppearanceForm} from './GroupAppearanceForm'
import {GroupAppearanceFormContextProvider} from './GroupAppearanceFormContext'

/** Where leaders change how their group looks to others. */
export function EditCommunityPageScreen() {
  const {params} = useRoute<RouteOf<'EditCommunityPageScreen'>>()
  const {t} = useTranslation()
  return (
    <GroupAppearanceFormContextProvider>
      <View style={styles.screen}>
        <MobileHeader left={<BackButton />} title={t('groupAppearance:screenTitle')} underline />
        <GroupAppearanceForm communityId={params.communityId} />
      </View>
    </GroupAppearanceFormContextProvider>
  )
}

const styles = StyleSheet.create({screen: {backgroundColor: NewPalette.bg, flex: 1}})
