import {useRoute} from '@react-navigation/native'
import Bell from 'lucide-react-native/icons/bell'
import ClipboardCheck from 'lucide-react-native/icons/clipboard-check'
import CreditCard from 'lucide-react-native/icons/credit-card'
import FileText from 'lucide-react-native/icons/file-text'
import LogOut from 'lucide-react-native/icons/log-out'
import User from 'lucide-react-native/icons/user'
import {useContext} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {useSelector} from 'react-redux'
import {FeedbackCard} from '@/features/content/feedback/FeedbackCard'
import {CommunityContextProvider} from '@/features/groups/CommunityContextProvider'
import {GroupListItem} from '@/features/members/profile/GroupListItem'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {selectActiveUserGroupSettings} from '@/model/auth/settings/userSettingsSelectors'
import {selectActiveGroupWaiver} from '@/model/content/waivers/waiverSelectors'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useMaybeUpdateActiveCommunity} from '@/model/groups/useMaybeUpdateActiveCommunity'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import type {RouteOf} from '@/model/navigation/screenTable'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {isGroupSwitchedOn} from '@/model/notifications/notificationSelectors'
import {updateCommunityNotificationSettings} from '@/model/notifications/notificationSettings'
import {type PaymentsRootState, selectUserMembershipStatus} from '@/model/payments/stripeSelectors'
import {useTranslation} from '@/translations/useTranslation'
import {GreenBadge} from '@/ui/badges/GreenBadge'
import {MaybeAddCard} from '@/ui/cards/MaybeAddCard'
import {ZorviSwitch} from '@/ui/choices/ZorviSwitch'
import {useSavedSwitch} from '@/ui/forms/useSavedSwitch'
import {GroupSettingsSection} from '@/ui/layout/GroupSettingsSection'
import {BackButton} from '@/ui/layout/header/BackButton'
import {MobileHeader} from '@/ui/layout/header/MobileHeader'
import {LoadingScreen} from '@/ui/layout/notes/LoadingScreen'
import {SharedStyles} from '@/ui/layout/SharedStyles'
import {ZorviContainer} from '@/ui/layout/ZorviContainer'
import {ZorviScrollView} from '@/ui/layout/ZorviScrollView'
import type {ZorviTextListItemProps} from '@/ui/lists/ZorviTextListItem'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {TestId} from '@/ui/testIds/TestId'
import {LeaveGroupDialog} from './LeaveGroupDialog'

/** The user's own settings for one group. */
export function MyGroupSettingsScreen() {
  const {communityId} = useRoute<RouteOf<'MyGroupSettingsScreen'>>().params
  if (useMaybeUpdateActiveCommunity(communityId)) return <LoadingScreen />
  return (
    <View style={SharedStyles.screenContainer}>
      <CommunityContextProvider communityId={communityId}>
        <MyGroupSettings />
      </CommunityContextProvider>
    </View>
  )
}

const badgeColors: Readonly<Record<string, string>> = {
  past_due: NewPalette.error.base,
  trialing: NewPalette.primary.base,
}

function MyGroupSettings() {
  const navigation = useZorviNavigation()
  const {communityId, communityProfile} = useContext(CommunityContext)
  const membership = useSelector((state: PaymentsRootState) =>
    selectUserMembershipStatus(state, communityId),
  )
  const {t} = useTranslation()
  const waiver = useSelector(selectActiveGroupWaiver)
  const {bottom} = useSafeAreaInsets()
  const [isGivingFeedback, giveFeedback, closeFeedback] = useZorviDialogState()
  const [isLeaving, askToLeave, stay] = useZorviDialogState()
  const badgeColor = badgeColors[membership?.status ?? '']

  const items: ZorviTextListItemProps[] = [
    {Icon: Bell, RightElement: <GroupPushSwitch />, title: t('groupSettings:pushNotifications')},
    ...(communityProfile?.membershipAcceptedProductIds
      ? [
          {
            Icon: CreditCard,
            badge: badgeColor ? <GreenBadge backgroundColor={badgeColor} value="!" /> : undefined,
            onPress: () =>
              navigation.goToDeepLink(ZorviLinks.MyAccount_GroupSettings_Membership(communityId)),
            testID: TestId.GroupSettings_MyMembership,
            title: t('groupSettings:myMembership'),
          },
        ]
      : []),
    {
      Icon: User,
      onPress: () =>
        navigation.goToDeepLink(ZorviLinks.MyAccount_GroupSettings_Profile(communityId)),
      testID: 'edit-profile',
      title: t('shared:myProfile'),
    },
    ...(waiver
      ? [
          {
            Icon: FileText,
            onPress: () => navigation.goToGroupSettings_WaiverViewScreen(communityId),
            title: t('waiverCollections:myWaiver'),
          },
        ]
      : []),
    {
      Icon: ClipboardCheck,
      onPress: giveFeedback,
      testID: TestId.GroupSettings_GiveFeedback,
      title: t('giveFeedback:giveFeedback'),
    },
    {
      Icon: LogOut,
      color: NewPalette.error.base,
      onPress: askToLeave,
      testID: TestId.GroupSettings_LeaveGroup,
      title: t('groupSettings:leaveGroup'),
    },
  ]

  return (
    <>
      <MobileHeader left={<BackButton />} title={t('groupSettings:groupSettings')} />
      <ZorviScrollView>
        <ZorviContainer maxWidth="xs" style={styles.content}>
          <GroupListItem communityProfile={communityProfile} />
          <MaybeAddCard>
            <GroupSettingsSection data={items} />
          </MaybeAddCard>
        </ZorviContainer>
      </ZorviScrollView>
      <FeedbackCard
        communityId={communityId}
        onDismiss={closeFeedback}
        snackbarConfig={{offset: bottom + 32}}
        visible={isGivingFeedback}
      />
      <LeaveGroupDialog onDismiss={stay} visible={isLeaving} />
    </>
  )
}

function GroupPushSwitch() {
  const {t} = useTranslation()
  const {communityId} = useContext(CommunityContext)
  const settings = useSelector(selectActiveUserGroupSettings)[communityId]?.notificationSettings
  const userId = useSelector(selectActiveUserId)
  const [isOn, flip] = useSavedSwitch(isGroupSwitchedOn(settings), enabled =>
    updateCommunityNotificationSettings({communityId, enabled, userId}),
  )
  return (
    <ZorviSwitch
      accessibilityLabel={t('groupSettings:pushNotifications')}
      onChange={flip}
      value={isOn}
    />
  )
}

const styles = StyleSheet.create({
  content: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
})
