import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {useCommunityProfile} from '@/model/groups/profile/useCommunityProfile'
import type {PersonalInvite} from '@/model/invites/personalInvite'
import {useRoleDetailsQuery} from '@/model/roles/roleQueries'
import {TranslatedMarkup} from '@/translations/TranslatedMarkup'
import {useTranslation} from '@/translations/useTranslation'
import {ViewStyles} from '@/ui/look/viewStyles'
import {Avatar} from '@/ui/people/Avatar'
import {useUserProfile} from '@/ui/people/useUserProfile'
import {SkeletonText} from '@/ui/skeletons/skeletons'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type InvitedByProps = {
  context: 'eventInvite' | 'groupInvite'
  invite?: PersonalInvite
  style?: StyleProp<ViewStyle>
  testID?: string
}

/** Shows who invited the user, and to which role. */
export function InvitedBy({
  context,
  invite,
  style,
  testID = TestId.Invite_InvitedBy,
}: InvitedByProps) {
  const ownerId = invite?.owner?.userId
  if (!invite || !ownerId || (!invite.communityId && context !== 'eventInvite')) return null
  return (
    <View style={[styles.block, style]}>
      <Invitation invite={invite} testID={testID} />
      <Inviter isForGroup={context === 'groupInvite'} invite={invite} ownerId={ownerId} />
    </View>
  )
}

function Invitation({invite, testID}: {invite: PersonalInvite; testID: string}) {
  const {t} = useTranslation()
  const {communityId = '', roleId = ''} = invite
  const {data} = useRoleDetailsQuery({communityId, roleId})
  const roleName = data?.role?.name
  return (
    <ZorviTypography align="center" testID={testID}>
      {roleName ? (
        <TranslatedMarkup
          components={{bold: <ZorviTypography variant="body1-medium" />}}
          i18nKey="groupDiscovery:acceptInviteWithRole"
          values={{roleName}}
        />
      ) : (
        t('invites:invitedBy')
      )}
    </ZorviTypography>
  )
}

function Inviter(props: {invite: PersonalInvite; isForGroup: boolean; ownerId: string}) {
  const {invite, isForGroup, ownerId} = props
  const owner = useUserProfile(ownerId)
  const group = useCommunityProfile(invite.communityId ?? '')
  return (
    <View style={styles.person}>
      <Avatar size={32} userId={ownerId} />
      {isForGroup && !(owner && group) ? (
        <View style={styles.loading}>
          <SkeletonText />
          <SkeletonText width="66%" />
        </View>
      ) : (
        <ZorviTypography numberOfLines={1} style={styles.name} variant="body1-medium">
          {owner?.fullName || invite.owner?.name}
        </ZorviTypography>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  block: {alignItems: 'center', gap: 8, paddingBottom: 8},
  loading: {gap: 4, width: 160},
  name: {flexShrink: 1},
  person: {...ViewStyles.Row, gap: 8, maxWidth: '100%'},
})
