import {useQueryClient} from '@tanstack/react-query'
import CircleCheck from 'lucide-react-native/icons/circle-check'
import {useContext, useState} from 'react'
import {type RoleInfoProps, UserProfileModal} from '@/features/members/memberModals'
import {PaywallContextualMenu} from '@/features/payments/paywall/PaywallContextualMenu'
import {PaywallVisibilityContextProvider} from '@/features/payments/paywall/PaywallVisibilityContext'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {refusalKey} from '@/model/data/calls/refusals'
import {copyText} from '@/model/device/copyText'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {
  CommunityStateQueryKey,
  fetchLatestCommunityState,
} from '@/model/groups/useCommunityStateQuery'
import {useTranslation} from '@/translations/useTranslation'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {FullScreenToast} from '@/ui/overlays/FullScreenToast'
import {useCloseModals, ModalContext} from '@/ui/overlays/layers/modalContext'
import {ZorviContextualMenu} from '@/ui/overlays/menus/ZorviContextualMenu'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {EditRoleModal} from '../editor/EditRoleModal'
import {RoleSheet} from './RoleSheet'

/** Implementation of `RoleInfo`, loaded when it first opens. */
export function RoleInfoImpl(props: RoleInfoProps) {
  return (
    // Each sheet has its own paywall state.
    <PaywallVisibilityContextProvider>
      <RoleInfoInteral {...props} />
    </PaywallVisibilityContextProvider>
  )
}

/** Renders the sheet's modals as its siblings, so that they stay open when the sheet closes. */
function RoleInfoInteral({context, onDismiss, role, visible}: RoleInfoProps) {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const client = useQueryClient()
  const closeModals = useCloseModals()
  const showSnackbar = useShowSnackbar()
  const {communityId} = useContext(CommunityContext)
  const [isEditing, startEditing, stopEditing] = useZorviDialogState()
  const [isLinkCopied, showLinkCopied, hideLinkCopied] = useZorviDialogState()
  const [profileId, setProfileId] = useState('')

  /** Whether another admin has deleted the role; if so, refreshes the cached list of roles. */
  const checkIsDeleted = async () => {
    const state = await fetchLatestCommunityState(communityId).catch(() => null)
    if (!state?.communityRoles || state.communityRoles.some(({id}) => id === role.id)) return false
    void client.invalidateQueries({queryKey: CommunityStateQueryKey(communityId)})
    return true
  }
  const copyInvite = async (saveInvite: () => Promise<string>) => {
    onDismiss()
    try {
      await copyText(saveInvite())
    } catch (error) {
      const reason = (await checkIsDeleted()) ? 'shared:noLongerThere' : refusalKey(error)
      showSnackbar({text: t(reason ?? 'shared:copyFailed'), variant: 'danger'})
      return
    }
    showLinkCopied()
    logger.logEvent(AnalyticsEvent.Invite_Copy, {
      context: 'roleDetails',
      inviteType: 'member',
      roleId: role.id,
      roleName: role.name,
    })
  }
  const edit = () => {
    onDismiss()
    startEditing()
  }
  const closeAll = () => {
    onDismiss()
    closeModals()
  }

  return (
    <>
      <ZorviContextualMenu accessibilityLabel={role.name} onDismiss={onDismiss} visible={visible}>
        <RoleSheet
          context={context}
          onClose={onDismiss}
          onLeave={closeAll}
          onCopyInvite={copyInvite}
          onEdit={edit}
          onMemberPress={setProfileId}
          role={role}
        />
      </ZorviContextualMenu>
      <EditRoleModal onDismiss={stopEditing} roleId={role.id} visible={isEditing} />
      {/* The sheet stays open below the profile: navigating away from the profile closes both. */}
      <ModalContext value={{close: closeAll, hasOpened: true}}>
        <UserProfileModal
          contextCommunityId={communityId}
          onDismiss={() => setProfileId('')}
          userId={profileId}
          visible={profileId !== ''}
        />
      </ModalContext>
      <PaywallContextualMenu communityId={communityId} roleId={role.id} />
      <FullScreenToast
        Icon={CircleCheck}
        onDismiss={hideLinkCopied}
        text={t('invites:inviteLinkCopied')}
        visible={isLinkCopied}
      />
    </>
  )
}
