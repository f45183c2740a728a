import Contact from 'lucide-react-native/icons/contact'
import type {StyleProp, ViewStyle} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {useContactsPermissions} from '@/model/invites/contacts/useContactsPermissions'
import {useTranslation} from '@/translations/useTranslation'
import {NewZeroStateCard} from '@/ui/cards/NewZeroStateCard'
import {ContactsPicture} from './ContactsPicture'

type ContactsPermissionsCardProps = {
  context: string
  style?: StyleProp<ViewStyle>
  /** An empty string hides the title. */
  title?: string
  useCardContainer?: boolean
}

/** Asks for access to the phone's contacts. */
export function ContactsPermissionsCard({context, title, ...card}: ContactsPermissionsCardProps) {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const {requestPermissions} = useContactsPermissions({enabled: true})
  return (
    <NewZeroStateCard
      {...card}
      body={t('permissions:contactsDenied')}
      buttonIcon={Contact}
      buttonLabel={t('permissions:enableContacts')}
      buttonMode="contained"
      buttonOnPress={() => {
        logger.logEvent(AnalyticsEvent.ContactsPermissions_Enable, {context})
        void requestPermissions(context, true)
      }}
      image={<ContactsPicture />}
      title={title ?? t('permissions:enableContacts')}
    />
  )
}
