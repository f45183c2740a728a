import {View} from 'react-native'
import {WaiverAdmin} from '@/features/content/waivers/WaiverAdmin'
import {useInitialGroupId} from '@/model/groups/useInitialGroupId'
import {useCloseScreen} from '@/model/navigation/useCloseScreen'
import {useTranslation} from '@/translations/useTranslation'
import {BackButton} from '@/ui/layout/header/BackButton'
import {MobileHeader} from '@/ui/layout/header/MobileHeader'
import {SharedStyles} from '@/ui/layout/SharedStyles'
import {ZorviScrollView} from '@/ui/layout/ZorviScrollView'

export function WaiverAdminScreen() {
  const communityId = useInitialGroupId()
  const closeScreen = useCloseScreen()
  const {t} = useTranslation()
  return (
    <View style={SharedStyles.screenContainer}>
      <MobileHeader
        left={<BackButton testID="waiver-admin-back-button" />}
        title={t('waiverCollections:title')}
      />
      <ZorviScrollView keyboardShouldPersistTaps="handled">
        <WaiverAdmin communityId={communityId} onSaved={closeScreen} />
      </ZorviScrollView>
    </View>
  )
}
