import {useContext, useState} from 'react'
import {NewZeroStateCard} from '../../../ui/cards/NewZeroStateCard'
import {GandroContext} from '../../../ui/flow/GandroContext'
import {StepIntro} from '../../../ui/flow/StepIntro'
import {TestId} from '../../../ui/testIds/TestId'
import {useTranslation} from '../../../ui/translations/useTranslation'
import {AnalyticsEvent} from '../../analytics/AnalyticsEvent'
import {useLoggingService} from '../../analytics/LoggingContext'
import {ContactsPicture} from '../../invites/contacts/ContactsPicture'
import {useContactsPermissions} from '../../invites/contacts/useContactsPermissions'
import {useContactsQuery} from '../../invites/contacts/useContactsQuery'
import type {NewGroupFlowState} from '../NewGroupFlowContext'
import {NewGroupFlowSteps} from '../NewGroupFlowSteps'
import {NewGroupNavContainer} from '../NewGroupNavContainer'
import {NewGroupTexts} from '../newGroupTexts'

const logged = {context: 'newGroup'}

/** Asks for the phone's contacts, among whom the first members are. */
export function NewGroupContactsPermissions() {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const {onNext} = useContext(GandroContext)
  const {requestPermissions} = useContactsPermissions({enabled: true})
  useContactsQuery({enabled: true, upload: true})
  const [isAsking, setIsAsking] = useState(false)

  const enable = async () => {
    setIsAsking(true)
    logger.logEvent(AnalyticsEvent.ContactsPermissions_Enable, logged)
    try {
      if (await requestPermissions('NewGroupContactsPermissions', true)) await onNext()
    } catch {
      // The step stays, and the button can be pressed again.
    }
    setIsAsking(false)
  }

  return (
    <NewGroupNavContainer
      busy={isAsking}
      buttonLabel={t('permissions:enableContacts')}
      onNext={() => void enable()}
      onSkip={() => {
        logger.logEvent(AnalyticsEvent.ContactsPermissions_Skip, logged)
        void onNext()
      }}
      screen={NewGroupFlowSteps.CONTACTS_PERMISSIONS}
      testIdNext={TestId.NewGroup_ContactsPermissions_Enable}
      testIdSkip={TestId.NewGroup_ContactsPermissions_Skip}
    >
      <StepIntro title={t('permissions:enableContacts')}>{NewGroupTexts.contactsPurpose}</StepIntro>
      <NewZeroStateCard
        body={NewGroupTexts.contactsArePrivate}
        image={<ContactsPicture />}
        title={NewGroupTexts.inviteContacts}
      />
    </NewGroupNavContainer>
  )
}

NewGroupContactsPermissions.shouldShow = async (state: NewGroupFlowState) =>
  !state.hasContactsPermissions
