import Plus from 'lucide-react-native/icons/plus'
import {View} from 'react-native'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {BackButton} from '@/ui/layout/header/BackButton'
import {MobileHeader} from '@/ui/layout/header/MobileHeader'
import {SharedStyles} from '@/ui/layout/SharedStyles'
import {DirectChats} from './DirectChats'

export function DirectChatSummaryScreen() {
  const navigation = useZorviNavigation()
  const {t} = useTranslation()
  return (
    <View style={SharedStyles.screenContainer}>
      <MobileHeader
        left={<BackButton />}
        right={
          <NewZorviButton
            IconLeft={Plus}
            label={t('shared:new')}
            mode="text"
            onPress={() => navigation.goToDirectChats_New()}
            size="small"
            testID="Directs_New"
          />
        }
        title={t('chats:directChats')}
      />
      <DirectChats />
    </View>
  )
}
