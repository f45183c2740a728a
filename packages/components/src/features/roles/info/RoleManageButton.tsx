import ChevronRight from 'lucide-react-native/icons/chevron-right'
import Copy from 'lucide-react-native/icons/copy'
import Gem from 'lucide-react-native/icons/gem'
import Lock from 'lucide-react-native/icons/lock'
import Pencil from 'lucide-react-native/icons/pencil'
import Settings from 'lucide-react-native/icons/settings'
import Link2Off from 'lucide-react-native/icons/link-2-off'
import Trash from 'lucide-react-native/icons/trash'
import {useContext, useEffect, useEffectEvent, useState} from 'react'
import {usePersonalInviteLink} from '@/features/invites/usePersonalInviteLink'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {refusalKey} from '@/model/data/calls/refusals'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useOpenPaidMembership} from '@/model/payments/plans/useOpenPaidMembership'
import {useRemoveRoleInvitesMutation, useRemoveRoleMutation} from '@/model/roles/roleMutations'
import type {RoleDetails, RoleRecord} from '@/model/roles/roleRecords'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {useConfirmDelay} from '@/ui/buttons/useConfirmDelay'
import {useNamedIcon} from '@/ui/icons/useNamedIcon'
import {NewPalette} from '@/ui/look/palette'
import {NewZorviDialog} from '@/ui/overlays/dialogs/NewZorviDialog'
import {useIfStillOpen, useMarkSending} from '@/ui/overlays/layers/sendingOverlay'
import {ZorviListMenu} from '@/ui/overlays/menus/ZorviListMenu'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {TestId} from '@/ui/testIds/TestId'
import {listAccess} from './rolePerks'

export type RoleManageButtonProps = {
  context: string
  details: RoleDetails | null | undefined
  memberCount: number
  /** Closes the sheet that holds the button. */
  onClose: () => void
  onCopyInvite: (saveInvite: () => Promise<string>) => void
  onEdit: () => void
  /** Makes way for another screen. */
  onLeave: () => void
  role: RoleRecord
}

/** Opens what admins do with a role. */
export function RoleManageButton({
  context,
  details,
  memberCount,
  onClose,
  onCopyInvite,
  onEdit,
  onLeave,
  role,
}: RoleManageButtonProps) {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const showSnackbar = useShowSnackbar()
  const {communityId} = useContext(CommunityContext)
  const [openPart, setOpenPart] = useState<'deletion' | 'linkDeletion' | 'menu' | null>(null)
  const isQuestionNew = useConfirmDelay(openPart === 'deletion' || openPart === 'linkDeletion')
  const {isPending: isDeleting, mutateAsync: removeRole} = useRemoveRoleMutation(communityId)
  const linkRemoval = useRemoveRoleInvitesMutation(communityId)
  useMarkSending(isDeleting || linkRemoval.isPending)
  const end = useIfStillOpen(onClose)
  const {inviteLink, renewLink, saveInvite} = useRoleInvite(role.id)
  const showPaidMembership = useOpenPaidMembership()
  const roleIcon = useNamedIcon(role.icon) ?? undefined

  const openMenu = () => {
    logger.logEvent(AnalyticsEvent.Role_Menu, {context, roleId: role.id, roleName: role.name})
    setOpenPart('menu')
  }
  const edit = () => {
    logger.logEvent(AnalyticsEvent.Role_EditStart, {roleId: role.id, roleName: role.name})
    onEdit()
  }
  const openPermissions = () => {
    onLeave()
    navigation.goToGroupAdmin_Permissions()
  }
  const openPaidMembership = () => {
    onLeave()
    showPaidMembership()
  }
  const access = listAccess(details).map(({text}) => text)
  const hasEvents = Boolean(details?.exclusiveAccess?.events?.length)
  const warning = [
    t('roles:deleteRoleWarning', {count: memberCount}),
    ...(access.length > 0 ? ['', t('roles:deleteRoleAccess'), ...access] : []),
    ...(hasEvents ? ['', t('roles:deleteRoleEvents')] : []),
  ]
  const tellFailure = (error: unknown) =>
    showSnackbar({
      text: t(refusalKey(error) ?? 'shared:genericErrorTryAgainLater'),
      variant: 'danger',
    })
  const deleteRole = async () => {
    try {
      await removeRole({roleId: role.id, type: 'role'})
      end()
    } catch (error) {
      tellFailure(error)
    }
  }
  const deleteLinks = async () => {
    try {
      await linkRemoval.mutateAsync({roleId: role.id, type: 'roleInvites'})
      renewLink()
      showSnackbar({text: t('roles:inviteLinksDeleted')})
    } catch (error) {
      tellFailure(error)
    }
  }

  const chevron = <ChevronRight color={NewPalette.grey[500]} size={24} />
  return (
    <>
      <NewZorviButton
        IconLeft={Settings}
        busy={isDeleting}
        label={t('shared:manage')}
        mode="text"
        onPress={openMenu}
        size="minuscule"
        testID={TestId.MemberRoles_ManageRole}
      />
      <ZorviListMenu
        Icon={roleIcon}
        description={t('roles:onlyAdminsCanManage')}
        horizontalSeparator={false}
        items={[
          {
            Icon: Copy,
            // No link makes somebody an admin.
            disabled: role.roleType === 'admin' || !inviteLink,
            label: t('memberships:copyInviteLink'),
            onPress: () => onCopyInvite(() => saveInvite('role')),
            right: chevron,
            subLabel: t('roles:shareWithOthers'),
          },
          ...(details?.hasInviteLinks
            ? [
                {
                  Icon: Link2Off,
                  label: t('roles:deleteInviteLinks'),
                  onPress: () => setOpenPart('linkDeletion'),
                  right: chevron,
                  subLabel: t('roles:deleteInviteLinksSubText'),
                },
              ]
            : []),
          {
            Icon: Pencil,
            label: t('roles:editDetails'),
            onPress: edit,
            right: chevron,
            subLabel: t('roles:editDetailsSubText'),
            testID: TestId.MemberRoles_EditRole,
          },
          {
            Icon: Lock,
            label: t('roles:managePermissions'),
            onPress: openPermissions,
            right: chevron,
            subLabel: t('roles:grantPermissonsToMembers'),
          },
          {
            Icon: Gem,
            label: t('memberships:paidMembership'),
            onPress: openPaidMembership,
            right: chevron,
            subLabel: t('roles:addMembershipPlans'),
          },
          {
            Icon: Trash,
            color: NewPalette.error.base,
            // The question tells what goes with the role.
            disabled: role.roleType === 'admin' || !details,
            label: t('roles:deleteRole'),
            onPress: () => setOpenPart('deletion'),
            subLabel: t('roles:permanentlyRemove'),
            testID: TestId.MemberRoles_DeleteRole,
          },
        ]}
        onDismiss={() => setOpenPart(null)}
        title={role.name}
        visible={openPart === 'menu'}
      />
      <NewZorviDialog
        actions={[
          {
            color: NewPalette.error.base,
            disabled: isQuestionNew,
            label: t('roles:deleteRole'),
            onPress: deleteRole,
            testID: TestId.MemberRoles_DeleteRoleConfirm,
          },
          // Whoever thinks better of it is back at the menu.
          {label: t('shared:thinkBetter'), mode: 'outlined', onPress: () => setOpenPart('menu')},
        ]}
        body={warning.join('\n')}
        onDismiss={() => setOpenPart(part => (part === 'deletion' ? null : part))}
        title={role.name}
        visible={openPart === 'deletion'}
      />
      <NewZorviDialog
        actions={[
          {
            color: NewPalette.error.base,
            disabled: isQuestionNew,
            label: t('roles:deleteInviteLinks'),
            onPress: deleteLinks,
          },
          {label: t('shared:thinkBetter'), mode: 'outlined', onPress: () => setOpenPart('menu')},
        ]}
        body={t('roles:deleteInviteLinksWarning')}
        onDismiss={() => setOpenPart(part => (part === 'linkDeletion' ? null : part))}
        title={role.name}
        visible={openPart === 'linkDeletion'}
      />
    </>
  )
}

/** Each opening of the sheet makes a new link. */
const useRoleInvite = (roleId: string) => {
  const {communityProfile} = useContext(CommunityContext)
  const {generateLink, inviteLink, saveInvite} = usePersonalInviteLink({
    communityProfile,
    roleId,
    source: 'roleDetails',
  })
  const hasGroup = communityProfile !== null
  // Without a link its entry stays greyed; the invitations tell why.
  const renewLink = () => void generateLink().catch(() => undefined)
  const generate = useEffectEvent(renewLink)
  useEffect(() => {
    if (hasGroup) generate()
  }, [hasGroup])
  return {inviteLink, renewLink, saveInvite}
}
