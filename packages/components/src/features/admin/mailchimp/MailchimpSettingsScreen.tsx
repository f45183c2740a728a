import {useTranslation} from '@/translations/useTranslation'
import {ZorviContainer} from '@/ui/layout/ZorviContainer'
import {CommunitySettingsNavigation} from '../frame/CommunitySettingsNavigation'
import {MailchimpSettings} from './MailchimpSettings'

export function MailchimpSettingsScreen() {
  const {t} = useTranslation()
  return (
    <CommunitySettingsNavigation headerTitle={t('mailchimpSettings:title')}>
      <ZorviContainer maxWidth="xs">
        <MailchimpSettings />
      </ZorviContainer>
    </CommunitySettingsNavigation>
  )
}
