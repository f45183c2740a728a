import {useContext, useEffect} from 'react'
import {Keyboard} from 'react-native'
import {CommunityContextProvider} from '@/features/groups/CommunityContextProvider'
import {InviteMembersButtonRow} from '@/features/invites/menu/InviteMembersButtonRow'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {WarmUpFunction} from '@/model/data/calls/WarmUpFunction'
import {useTranslation} from '@/translations/useTranslation'
import {GandroContext} from '@/ui/flow/GandroContext'
import {StepIntro} from '@/ui/flow/StepIntro'
import {useNewGroupFlowState} from '../NewGroupFlowContext'
import {NewGroupFlowSteps} from '../NewGroupFlowSteps'
import {NewGroupNavContainer} from '../NewGroupNavContainer'
import {GroupLinkField} from './GroupLinkField'

/** Sets the group's short link and invites the first members. */
export function NewGroupInvite() {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const {onNext} = useContext(GandroContext)
  const [{communityId, communityName}] = useNewGroupFlowState()

  useEffect(() => void WarmUpFunction('invites-sendEmailInvites', logger), [logger])

  return (
    <CommunityContextProvider communityId={communityId}>
      <NewGroupNavContainer
        onNext={() => {
          Keyboard.dismiss()
          void onNext()
        }}
        screen={NewGroupFlowSteps.INVITE}
        testIdNext="new-group-finish-button"
      >
        <StepIntro title={t('newGroup:inviteTitle')}>
          {t('newGroup:inviteInstructions', {communityName})}
        </StepIntro>
        <GroupLinkField />
        <InviteMembersButtonRow context="groupCreate" />
      </NewGroupNavContainer>
    </CommunityContextProvider>
  )
}
