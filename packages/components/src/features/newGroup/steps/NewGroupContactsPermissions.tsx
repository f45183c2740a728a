import {ContactsPicture} from '@/features/invites/contacts/ContactsPicture'
import {useContactsStep} from '@/features/invites/contacts/useContactsStep'
import {useTranslation} from '@/translations/useTranslation'
import {NewZeroStateCard} from '@/ui/cards/NewZeroStateCard'
import {StepIntro} from '@/ui/flow/StepIntro'
import {TestId} from '@/ui/testIds/TestId'
import type {NewGroupFlowState} from '../NewGroupFlowContext'
import {NewGroupFlowSteps} from '../NewGroupFlowSteps'
import {NewGroupNavContainer} from '../NewGroupNavContainer'

/** Asks for access to the phone's contacts, to invite the first members. */
export function NewGroupContactsPermissions() {
  const {t} = useTranslation()
  const {enable, isAsking, skip} = useContactsStep({
    context: 'newGroup',
    screen: 'NewGroupContactsPermissions',
  })
  return (
    <NewGroupNavContainer
      busy={isAsking}
      buttonLabel={t('permissions:enableContacts')}
      onNext={enable}
      onSkip={skip}
      screen={NewGroupFlowSteps.CONTACTS_PERMISSIONS}
      testIdNext={TestId.NewGroup_ContactsPermissions_Enable}
      testIdSkip={TestId.NewGroup_ContactsPermissions_Skip}
    >
      <StepIntro title={t('permissions:enableContacts')}>{t('newGroup:contactsPurpose')}</StepIntro>
      <NewZeroStateCard
        body={t('newGroup:contactsArePrivate')}
        image={<ContactsPicture />}
        title={t('newGroup:inviteContacts')}
      />
    </NewGroupNavContainer>
  )
}

NewGroupContactsPermissions.shouldShow = async (state: NewGroupFlowState) =>
  !state.hasContactsPermissions
