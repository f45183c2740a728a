import {useState} from 'react'
import {ContactsPicture} from '@/features/invites/contacts/ContactsPicture'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {useContactsPermissions} from '@/model/invites/contacts/useContactsPermissions'
import {useContactsQuery} from '@/model/invites/contacts/useContactsQuery'
import {useTranslation} from '@/translations/useTranslation'
import {NewZeroStateCard} from '@/ui/cards/NewZeroStateCard'

/** Asks for access to the phone's contacts, to find groups that friends belong to. */
export function ContactsPrompt() {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const {isMissing, requestPermissions} = useContactsPermissions({enabled: true})
  useContactsQuery({enabled: true, upload: true})
  const [isAsking, setIsAsking] = useState(false)
  if (!isMissing) return null

  const enable = async () => {
    setIsAsking(true)
    logger.logEvent(AnalyticsEvent.ContactsPermissions_Enable, {context: 'discoveryFeed'})
    try {
      await requestPermissions('DiscoveryFeedContactsPermissions', true)
    } catch (error) {
      logger.logError(error, 'Failed to enable contacts')
    }
    setIsAsking(false)
  }

  return (
    <NewZeroStateCard
      body={t('groupDiscovery:contactsPromptBody')}
      buttonBusy={isAsking}
      buttonLabel={t('permissions:enableContacts')}
      buttonMode="contained"
      buttonOnPress={() => void enable()}
      image={<ContactsPicture />}
      title={t('groupDiscovery:contactsPromptTitle')}
    />
  )
}
