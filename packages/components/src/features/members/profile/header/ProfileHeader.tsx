import MessageCircle from 'lucide-react-native/icons/message-circle'
import SquarePen from 'lucide-react-native/icons/square-pen'
import {StyleSheet, View} from 'react-native'
import {formatMonth} from '@/model/account/memberSince'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import type {getProfileVisibility} from '../profileRules'
import type {ProfileData} from '../useProfileData'
import {SendMessageButton} from './SendMessageButton'
import {UserProfileThreeDotMenu} from './UserProfileThreeDotMenu'

type ProfileHeaderProps = {
  communityId: string
  data: ProfileData
  interactive: boolean
  memberId: string
  visibility: ReturnType<typeof getProfileVisibility>
  onNavigateToDirectChat?: (threadId: string) => void
}

/** The user's name and title, with buttons to edit, chat or open the menu. */
export function ProfileHeader({
  communityId,
  data: {blocked, member, userProfile},
  interactive,
  memberId,
  visibility,
  onNavigateToDirectChat,
}: ProfileHeaderProps) {
  const {t} = useTranslation()
  const navigation = useZorviNavigation()
  const {memberSinceMonth = '', memberSinceYear = 0} = member ?? {}
  const subtitle =
    member?.title ||
    (visibility.showMemberSince &&
      t('members:memberSince', {month: formatMonth(memberSinceMonth), year: memberSinceYear}))
  return (
    <View style={styles.header}>
      <View style={styles.names}>
        <ZorviTypography numberOfLines={3} role="heading" variant="title1-semibold">
          {userProfile?.fullName || member?.fullName}
        </ZorviTypography>
        {subtitle && (
          <ZorviTypography color={NewPalette.grey[950]} testID={TestId.UserProfile_Title}>
            {subtitle}
          </ZorviTypography>
        )}
      </View>
      {interactive && (
        <View style={styles.menu}>
          <UserProfileThreeDotMenu
            blocked={blocked}
            communityId={communityId}
            member={member}
            memberId={memberId}
            showAdminActions={visibility.showAdminActions}
          />
        </View>
      )}
      {visibility.showEdit && (
        <NewZorviButton
          IconLeft={SquarePen}
          label={t('shared:edit')}
          mode="outlined"
          onPress={() => navigation.goToDeepLink(ZorviLinks.MyAccount_ProfileEdit())}
          size="tiny"
          testID={TestId.UserProfile_Edit}
        />
      )}
      {visibility.showChat && onNavigateToDirectChat && (
        <SendMessageButton
          IconLeft={MessageCircle}
          label={t('chats:chat')}
          memberId={memberId}
          mode="contained"
          onNavigate={onNavigateToDirectChat}
          size="tiny"
        />
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  header: {...ViewStyles.Row, alignItems: 'flex-start', gap: StyleConstants.SPACING},
  // As high as the buttons beside it.
  menu: {height: 40, justifyContent: 'center'},
  names: {flex: 1, justifyContent: 'center', minHeight: 40},
})
