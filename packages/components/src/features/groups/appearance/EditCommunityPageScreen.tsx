import {useRoute} from '@react-navigation/native'
import type {RouteOf} from '@/model/navigation/screenTable'
import {useTranslation} from '@/translations/useTranslation'
import {TitledScreen} from '@/ui/layout/header/TitledScreen'
import {GroupAppearanceForm} from './GroupAppearanceForm'
import {GroupAppearanceFormContextProvider} from './GroupAppearanceFormContext'

/** Lets leaders edit the group's public profile. */
export function EditCommunityPageScreen() {
  const {params} = useRoute<RouteOf<'EditCommunityPageScreen'>>()
  const {t} = useTranslation()
  return (
    <GroupAppearanceFormContextProvider>
      <TitledScreen title={t('groupAppearance:screenTitle')} underline>
        <GroupAppearanceForm communityId={params.communityId} />
      </TitledScreen>
    </GroupAppearanceFormContextProvider>
  )
}
