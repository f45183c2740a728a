import {useState} from 'react'
import {View} from 'react-native'
import {useSelector} from 'react-redux'
import {useRefusal} from '@/features/roles/useRefusal'
import {ExperimentFlags} from '@/model/analytics/experiments/ExperimentFlags'
import {selectActiveCommunityId} from '@/model/groups/communitiesSelectors'
import {useHasRolePermission} from '@/model/roles/useHasRolePermission'
import {useTranslation} from '@/translations/useTranslation'
import {BackButton} from '@/ui/layout/header/BackButton'
import {MobileHeader} from '@/ui/layout/header/MobileHeader'
import {SharedStyles} from '@/ui/layout/SharedStyles'
import {CreateTopicFlow} from '../createFlow/CreateTopicFlow'
import {CreateTopic} from './CreateTopic'
import {EditChatContextProvider} from './EditChatContext'

export function CreateTopicScreen() {
  const {t} = useTranslation()
  const communityId = useSelector(selectActiveCommunityId)
  const mayCreate = useHasRolePermission({communityId, permission: 'topicsCreate'})
  const refusal = useRefusal(communityId, mayCreate)
  // A setting that arrives later would throw away what was entered.
  const [isGuided] = useState(() => ExperimentFlags.Topics_CreateFlow.value())
  return (
    <View style={SharedStyles.screenContainer}>
      {refusal ? (
        <>
          <MobileHeader left={<BackButton />} title={t('topics:createTopic')} underline />
          {refusal}
        </>
      ) : (
        <EditChatContextProvider>
          {isGuided ? <CreateTopicFlow /> : <CreateTopic />}
        </EditChatContextProvider>
      )}
    </View>
  )
}
