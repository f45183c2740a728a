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
  /** Closes the sheet that contains the button. */
  onClose: () => void
  onCopyInvite: (saveInvite: () => Promise<string>) => void
  onEdit: () => void
  /** Closes the sheet and all modals before another screen opens. */
  onLeave: () => void
  role: RoleRecord
}

/** Opens the menu with which admins manage a role. */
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
  const [openOverlay, setOpenOverlay] = useState<'deletion' | 'linkDeletion' | 'menu' | null>(null)
  const isConfirmDisabled = useConfirmDelay(
    openOverlay === 'deletion' || openOverlay === 'linkDeletion',
  )
  const {isPending: isDeleting, mutateAsync: removeRole} = useRemoveRoleMutation(communityId)
  const linkRemoval = useRemoveRoleInvitesMutation(communityId)
  useMarkSending(isDeleting || linkRemoval.isPending)
  const closeIfOpen = useIfStillOpen(onClose)
  const {inviteLink, renewLink, saveInvite} = useRoleInvite(role.id)
  const showPaidMembership = useOpenPaidMembership()
  const roleIcon = useNamedIcon(role.icon) ?? undefined

  const openMenu = () => {
    logger.logEvent(AnalyticsEvent.Role_Menu, {context, roleId: role.id, roleName: role.name})
    setOpenOverlay('menu')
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
  const accessTexts = listAccess(details).map(({text}) => text)
  const hasEvents = Boolean(details?.exclusiveAccess?.events?.length)
  const warning = [
    t('roles:deleteRoleWarning', {count: memberCount}),
    ...(accessTexts.length > 0 ? ['', t('roles:deleteRoleAccess'), ...accessTexts] : []),
    ...(hasEvents ? ['', t('roles:deleteRoleEvents')] : []),
  ]
  const showError = (error: unknown) =>
    showSnackbar({
      text: t(refusalKey(error) ?? 'shared:genericErrorTryAgainLater'),
      variant: 'danger',
    })
  const deleteRole = async () => {
    try {
      await removeRole({roleId: role.id, type: 'role'})
      closeIfOpen()
    } catch (error) {
      showError(error)
    }
  }
  const deleteLinks = async () => {
    try {
      await linkRemoval.mutateAsync({roleId: role.id, type: 'roleInvites'})
      renewLink()
      showSnackbar({text: t('roles:inviteLinksDeleted')})
    } catch (error) {
      showError(error)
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
            // Invite links can't grant the admin role.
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
                  onPress: () => setOpenOverlay('linkDeletion'),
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
            // The confirmation lists what is deleted with the role, so it needs the details.
            disabled: role.roleType === 'admin' || !details,
            label: t('roles:deleteRole'),
            onPress: () => setOpenOverlay('deletion'),
            subLabel: t('roles:permanentlyRemove'),
            testID: TestId.MemberRoles_DeleteRole,
          },
        ]}
        onDismiss={() => setOpenOverlay(null)}
        title={role.name}
        visible={openOverlay === 'menu'}
      />
      <NewZorviDialog
        actions={[
          {
            color: NewPalette.error.base,
            disabled: isConfirmDisabled,
            label: t('roles:deleteRole'),
            onPress: deleteRole,
            testID: TestId.MemberRoles_DeleteRoleConfirm,
          },
          // Canceling returns to the menu.
          {label: t('shared:thinkBetter'), mode: 'outlined', onPress: () => setOpenOverlay('menu')},
        ]}
        body={warning.join('\n')}
        onDismiss={() => setOpenOverlay(overlay => (overlay === 'deletion' ? null : overlay))}
        title={role.name}
        visible={openOverlay === 'deletion'}
      />
      <NewZorviDialog
        actions={[
          {
            color: NewPalette.error.base,
            disabled: isConfirmDisabled,
            label: t('roles:deleteInviteLinks'),
            onPress: deleteLinks,
          },
          {label: t('shared:thinkBetter'), mode: 'outlined', onPress: () => setOpenOverlay('menu')},
        ]}
        body={t('roles:deleteInviteLinksWarning')}
        onDismiss={() => setOpenOverlay(overlay => (overlay === 'linkDeletion' ? null : overlay))}
        title={role.name}
        visible={openOverlay === 'linkDeletion'}
      />
    </>
  )
}

/** Generates a new invite link each time the sheet opens. */
const useRoleInvite = (roleId: string) => {
  const {communityProfile} = useContext(CommunityContext)
  const {generateLink, inviteLink, saveInvite} = usePersonalInviteLink({
    communityProfile,
    roleId,
    source: 'roleDetails',
  })
  const hasGroup = communityProfile !== null
  // Errors are ignored: without a link, the menu item stays disabled.
  const renewLink = () => void generateLink().catch(() => undefined)
  const generate = useEffectEvent(renewLink)
  useEffect(() => {
    if (hasGroup) generate()
  }, [hasGroup])
  return {inviteLink, renewLink, saveInvite}
}
