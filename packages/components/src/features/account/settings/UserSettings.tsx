import {useQueryClient} from '@tanstack/react-query'
import Bell from 'lucide-react-native/icons/bell'
import FileText from 'lucide-react-native/icons/file-text'
import Info from 'lucide-react-native/icons/info'
import KeyRound from 'lucide-react-native/icons/key-round'
import Landmark from 'lucide-react-native/icons/landmark'
import Megaphone from 'lucide-react-native/icons/megaphone'
import MessageCircle from 'lucide-react-native/icons/message-circle'
import Trash2 from 'lucide-react-native/icons/trash-2'
import {useSelector} from 'react-redux'
import {Addresses} from '@/config/settings'
import {WhatsNewModal} from '@/features/content/whatsNew/WhatsNewModal'
import {AnalyticsEvent, type AnalyticsEventName} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {useZorviSupportChat} from '@/model/chat/useZorviSupportChat'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {AppReset} from '@/model/store/appActions'
import {selectInAppBadges} from '@/model/store/uiSelectors'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {GreenBadge} from '@/ui/badges/GreenBadge'
import {GroupSettingsSection} from '@/ui/layout/GroupSettingsSection'
import type {ZorviTextListItemProps} from '@/ui/lists/ZorviTextListItem'
import {NewPalette} from '@/ui/look/palette'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {TestId} from '@/ui/testIds/TestId'

type Row = ZorviTextListItemProps & {event: AnalyticsEventName}

/** Links to the account's settings, and to help and legal pages. */
export function UserSettings({onReset}: {onReset?: () => void}) {
  const client = useQueryClient()
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const {goToSupportChat} = useZorviSupportChat()
  const {incompletePayments} = useSelector(selectInAppBadges)
  const {t} = useTranslation()
  const [isWhatsNewOpen, openWhatsNew, closeWhatsNew] = useZorviDialogState()

  const rows: Row[] = [
    {
      Icon: KeyRound,
      event: AnalyticsEvent.UserSettings_Account,
      onPress: navigation.goToUserSettings_AccountSettingsScreen,
      testID: TestId.MyAccount_Account,
      title: t('userSettings:account'),
    },
    {
      Icon: Landmark,
      badge: incompletePayments ? (
        <GreenBadge backgroundColor={NewPalette.error.base} value="!" />
      ) : undefined,
      event: AnalyticsEvent.UserSettings_MyPayments,
      onPress: navigation.goToMyPayments,
      title: t('userSettings:myPayments'),
    },
    {
      Icon: Bell,
      event: AnalyticsEvent.UserSettings_Notifications,
      onPress: () => navigation.goToDeepLink(ZorviLinks.MyAccount_Notifications()),
      title: t('userSettings:notifications'),
    },
    {
      Icon: Info,
      event: AnalyticsEvent.UserSettings_HowZorviWorks,
      onPress: () => navigation.goToExternalUri(`${Addresses.website}/help`),
      title: t('userSettings:howZorviWorks'),
    },
    {
      Icon: Megaphone,
      event: AnalyticsEvent.UserSettings_WhatsNew,
      onPress: openWhatsNew,
      title: t('userSettings:whatsNew'),
    },
    {
      Icon: FileText,
      event: AnalyticsEvent.UserSettings_Terms,
      onPress: () => navigation.goToExternalUri(`${Addresses.website}/terms`),
      title: t('userSettings:TermsOfService'),
    },
    {
      Icon: FileText,
      event: AnalyticsEvent.UserSettings_Privacy,
      onPress: () => navigation.goToExternalUri(`${Addresses.website}/privacy`),
      title: t('userSettings:privacyPolicy'),
    },
    {
      Icon: MessageCircle,
      event: AnalyticsEvent.UserSettings_ZorviSupport,
      onPress: goToSupportChat,
      testID: TestId.MyAccount_ContactSupport,
      title: t('userSettings:contactSupport'),
    },
    {
      Icon: Trash2,
      event: AnalyticsEvent.UserSettings_ClearCache,
      onPress: () => {
        dispatch(AppReset())
        client.clear()
        onReset?.()
      },
      title: t('userSettings:clearCache'),
    },
  ]

  return (
    <>
      <GroupSettingsSection
        data={rows.map(({event, onPress, ...row}) => ({
          ...row,
          onPress: () => {
            logger.logEvent(event)
            onPress?.()
          },
        }))}
      />
      <WhatsNewModal onDismiss={closeWhatsNew} visible={isWhatsNewOpen} />
    </>
  )
}
