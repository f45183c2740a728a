import Award from 'lucide-react-native/icons/award'
import BadgeCheck from 'lucide-react-native/icons/badge-check'
import FileKey from 'lucide-react-native/icons/file-key'
import FileSpreadsheet from 'lucide-react-native/icons/file-spreadsheet'
import Gem from 'lucide-react-native/icons/gem'
import HeartHandshake from 'lucide-react-native/icons/heart-handshake'
import Image from 'lucide-react-native/icons/image'
import Landmark from 'lucide-react-native/icons/landmark'
import Link from 'lucide-react-native/icons/link'
import Lock from 'lucide-react-native/icons/lock'
import Mail from 'lucide-react-native/icons/mail'
import ScrollText from 'lucide-react-native/icons/scroll-text'
import Snowflake from 'lucide-react-native/icons/snowflake'
import WalletCards from 'lucide-react-native/icons/wallet-cards'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveCommunityId} from '@/model/groups/communitiesSelectors'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useOpenPaidMembership} from '@/model/payments/plans/useOpenPaidMembership'
import {useTranslation} from '@/translations/useTranslation'
import {MailchimpIcon} from '@/ui/icons/MailchimpIcon'
import {GroupSettingsSection} from '@/ui/layout/GroupSettingsSection'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {MetricSection} from './metrics/MetricSection'
import {useGroupExport} from './useGroupExport'

export function GroupAdmin() {
  const communityId = useSelector(selectActiveCommunityId)
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const {exportMembers, exportPayments} = useGroupExport()
  const openPaidMembership = useOpenPaidMembership()
  const {t} = useTranslation()
  return (
    <View style={styles.sections}>
      <MetricSection />
      <GroupSettingsSection
        data={[
          {
            Icon: Image,
            description: t('adminSettings:groupAppearanceDescription'),
            onPress: () => navigation.goToGroupAdmin_GroupAppearance(communityId),
            title: t('groupAppearance:screenTitle'),
          },
          {
            Icon: Link,
            description: t('adminSettings:linksDescription'),
            onPress: () => navigation.goToDeepLink(ZorviLinks.GroupAdmin_LinkSettings(communityId)),
            title: t('stores:links'),
          },
        ]}
        label={t('screenTitles:groups')}
      />
      <GroupSettingsSection
        data={[
          {
            Icon: HeartHandshake,
            description: t('adminSettings:welcomeMessageDescription'),
            onPress: () => navigation.goToGroupAdmin_WelcomeMessaging(),
            title: t('adminSettings:welcomeMessage'),
          },
          {
            Icon: ScrollText,
            description: t('waiverCollections:description'),
            onPress: () => {
              logger.logEvent(AnalyticsEvent.GroupAdmin_WaiverCollection)
              navigation.goToGroupAdmin_Waiver()
            },
            title: t('waiverCollections:title'),
          },
          {
            Icon: Snowflake,
            description: t('adminSettings:icebreakersDescription'),
            onPress: () => navigation.goToGroupAdmin_MemberProfiles(),
            title: t('adminSettings:icebreakers'),
          },
          {
            Icon: FileKey,
            description: t('adminSettings:privateMemberInfoDescription'),
            onPress: () => navigation.goToGroupAdmin_PrivateMemberInfo(),
            testID: 'privateMemberInfo-button',
            title: t('adminSettings:privateMemberInfo'),
          },
        ]}
        label={t('adminSettings:memberOnboarding')}
      />
      <GroupSettingsSection
        data={[
          {
            Icon: Lock,
            description: t('adminSettings:permissionsDescription'),
            onPress: () => navigation.goToGroupAdmin_Permissions(),
            testID: TestId.PermissionSettings,
            title: t('adminSettings:permissions'),
          },
          {
            Icon: Award,
            description: t('roles:grantPrivilagesAndAccess'),
            onPress: () => navigation.goToDeepLink(ZorviLinks.GroupAdmin_Roles(communityId)),
            testID: TestId.MemberRoles_RoleScreen,
            title: t('roles:title'),
          },
          {
            Icon: FileSpreadsheet,
            description: t('export:csvWillBeEmailed'),
            onPress: exportMembers,
            title: t('export:exportMemberData'),
          },
          {
            Icon: BadgeCheck,
            description: t('groupSettings:viewFeedbackDescription'),
            onPress: () => navigation.goToGroupAdmin_ViewFeedback(),
            testID: TestId.GroupAdmin_ViewFeedback,
            title: t('groupSettings:viewFeedback'),
          },
        ]}
        label={t('adminSettings:memberManagement')}
      />
      <GroupSettingsSection
        data={[
          {
            Icon: Gem,
            description: t('adminSettings:membershipTiresDescription'),
            onPress: openPaidMembership,
            testID: 'payments-button',
            title: t('adminSettings:membershipTiers'),
          },
          {
            Icon: Landmark,
            description: t('adminSettings:bankAccountDescription'),
            onPress: () => navigation.goToGroupAdmin_BankAccountSettings(),
            testID: 'bank-account-button',
            title: t('adminSettings:bankAccount'),
          },
          {
            Icon: WalletCards,
            description: t('export:csvWillBeEmailed'),
            onPress: exportPayments,
            title: t('export:exportPaymentData'),
          },
        ]}
        label={t('adminSettings:payments')}
      />
      <GroupSettingsSection
        data={[
          {
            Icon: Mail,
            description: t('adminSettings:emailNewsletterDescription'),
            onPress: () => navigation.goToGroupAdmin_EmailSettings(),
            title: t('adminSettings:emailNewsletter'),
          },
          {
            LeftElement: <MailchimpIcon color={NewPalette.fg} size={24} />,
            description: t('mailchimpSettings:mailchimpDescription'),
            onPress: () => navigation.goToGroupAdmin_Mailchimp(),
            title: t('mailchimpSettings:title'),
          },
        ]}
        label={t('invites:email')}
      />
    </View>
  )
}

const styles = StyleSheet.create({
  // Keeps the end of a row close to its title on tablets.
  sections: {
    alignSelf: 'center',
    gap: StyleConstants.SPACING * 2,
    maxWidth: StyleConstants.BREAKPOINT_XS,
    padding: StyleConstants.SPACING,
    width: '100%',
  },
})
