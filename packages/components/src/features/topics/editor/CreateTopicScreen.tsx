/*
 * Decides whether the user gets a form for a new topic in the active community, and which of two.
 * A notice from the permission gate replaces the form. Otherwise the chosen form works on the
 * state of an EditChatContextProvider, which gets no thread id here and so starts with empty
 * values.
 */
import {useState} from 'react'
import {View} from 'react-native'
import {useSelector} from 'react-redux'
import {usePermissionGate} from '@/features/roles/usePermissionGate'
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
  // Takes precedence over the form when it is set. The provider is mounted only without a notice,
  // so entered values are lost if one appears. That branch also renders the header that
  // CreateTopic would otherwise bring along.
  const accessNotice = usePermissionGate(communityId, mayCreate)
  // Read once: if the flag changed later, the other form would discard the input.
  const [isGuided] = useState(() => ExperimentFlags.Topics_CreateFlow.value())
  return (
    <View style={SharedStyles.screenContainer}>
      {accessNotice ? (
        <>
          <MobileHeader left={<BackButton />} title={t('topics:createTopic')} underline />
          {accessNotice}
        </>
      ) : (
        <EditChatContextProvider>
          {isGuided ? <CreateTopicFlow /> : <CreateTopic />}
        </EditChatContextProvider>
      )}
    </View>
  )
}
