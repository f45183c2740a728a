import Redo from 'lucide-react-native/icons/redo'
import Trash from 'lucide-react-native/icons/trash'
import {View} from 'react-native'
import {t} from '@/translations/translate'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {ZorviListMenu} from '@/ui/overlays/menus/ZorviListMenu'
import {PureAvatar} from '@/ui/people/PureAvatar'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {AVATAR_SIZE, MemberListStyles} from '../rows/MemberListStyles'
import {
  getInviteeName,
  useCommunityInviteesQuery,
  useDeleteInviteMutation,
  useResendInvite,
} from './communityInvitees'

type PendingMemberListItemProps = {communityId: string; inviteId: string; testID?: string}

/** A pending invite, which an admin can delete or send again. */
export function PendingMemberListItem({communityId, inviteId, testID}: PendingMemberListItemProps) {
  const invitee = useCommunityInviteesQuery(communityId).data?.[inviteId]
  const {mutate: deleteInvite} = useDeleteInviteMutation()
  const resendInvite = useResendInvite()
  const [isMenuOpen, openMenu, closeMenu] = useZorviDialogState()
  if (!invitee) return null
  return (
    <>
      <FadingPressable
        onPress={openMenu}
        role="button"
        style={MemberListStyles.container}
        testID={testID}
      >
        <View style={MemberListStyles.memberContainer}>
          <PureAvatar size={AVATAR_SIZE} />
          <View style={MemberListStyles.textContainer}>
            <ZorviTypography numberOfLines={1} variant="body1-medium">
              {getInviteeName(invitee) || t('memberships:unknown')}
            </ZorviTypography>
          </View>
        </View>
      </FadingPressable>
      <ZorviListMenu
        items={[
          {
            Icon: Trash,
            label: t('members:deleteInvite'),
            onPress: () => deleteInvite({communityId, inviteId}),
          },
          {Icon: Redo, label: t('members:resendInvite'), onPress: () => resendInvite(inviteId)},
        ]}
        onDismiss={closeMenu}
        title={t('members:manageInvite')}
        visible={isMenuOpen}
      />
    </>
  )
}
