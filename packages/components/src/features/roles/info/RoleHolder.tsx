import X from 'lucide-react-native/icons/x'
import {MemberListItemCompact} from '@/features/members/rows/MemberListItemCompact'
import {refusalKey} from '@/model/data/calls/refusals'
import type {CommunityMemberRecord} from '@/model/groups/communityRecords'
import {useRemoveRoleMemberMutation} from '@/model/roles/roleMutations'
import {useTranslation} from '@/translations/useTranslation'
import {SimpleIconButton} from '@/ui/buttons/SimpleIconButton'
import {Spinner} from '@/ui/buttons/Spinner'
import {NewPalette} from '@/ui/look/palette'
import {NewZorviDialog} from '@/ui/overlays/dialogs/NewZorviDialog'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {useMarkSending} from '@/ui/overlays/layers/sendingOverlay'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {TestId} from '@/ui/testIds/TestId'

type RoleHolderProps = {
  canRemove: boolean
  communityId: string
  member: CommunityMemberRecord & {id: string}
  onPress: (userId: string) => void
  roleId: string
}

/** A member with the role; admins can remove the role from them. */
export function RoleHolder({canRemove, communityId, member, onPress, roleId}: RoleHolderProps) {
  const {t} = useTranslation()
  const showSnackbar = useShowSnackbar()
  const [isConfirming, openConfirmation, closeConfirmation] = useZorviDialogState()
  const {isPending, mutate: remove} = useRemoveRoleMemberMutation(communityId)
  useMarkSending(isPending)
  const {fullName = '', id: userId, profilePhotoUrl} = member
  const removeMember = () => {
    remove(
      {roleId, type: 'roleMember', userId},
      {
        onError: error =>
          showSnackbar({
            text: t(refusalKey(error) ?? 'shared:genericErrorTryAgainLater'),
            variant: 'danger',
          }),
      },
    )
  }
  const removeButton = isPending ? (
    <Spinner size="small" />
  ) : (
    <SimpleIconButton
      Icon={X}
      accessibilityLabel={`${t('roles:removeMember')}: ${fullName}`}
      onPress={openConfirmation}
      size={16}
      testID={`${TestId.MemberRoles_DeleteMember}-${userId}`}
    />
  )
  return (
    <>
      <MemberListItemCompact
        fullName={fullName}
        onPress={() => onPress(userId)}
        photoUrl={profilePhotoUrl}
        action={canRemove && removeButton}
        testID={`role-info-member-list-item-${userId}`}
        userId={userId}
      />
      <NewZorviDialog
        actions={[
          {
            color: NewPalette.error.base,
            label: t('roles:removeMember'),
            onPress: removeMember,
            testID: TestId.MemberRoles_DeleteMember,
          },
          {label: t('shared:thinkBetter'), mode: 'outlined'},
        ]}
        onDismiss={closeConfirmation}
        title={fullName}
        visible={isConfirming}
      />
    </>
  )
}
