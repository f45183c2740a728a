import {useContext, useEffect, useEffectEvent} from 'react'
import {useShowSnackbar} from '../../ui/overlays/useShowSnackbar'
import {useTranslation} from '../../ui/translations/useTranslation'
import {CommunityContext} from '../groups/CommunityContext'
import {openShareSheet} from '../groups/groupPage/shareSheet'
import {usePersonalInviteLink} from '../invites/usePersonalInviteLink'

type InviteMembersMenuProps = {context: string; onDismiss: () => void; visible: boolean}

/** Until the sheet with all the ways to invite stands here, a link is handed on at once. */
export const InviteMembersMenu = ({visible, ...invitation}: InviteMembersMenuProps) =>
  visible && <Invitation {...invitation} />

function Invitation({context, onDismiss}: Omit<InviteMembersMenuProps, 'visible'>) {
  const {communityProfile} = useContext(CommunityContext)
  const {generateLinkAndSave} = usePersonalInviteLink({communityProfile, source: context})
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()

  const invite = useEffectEvent(async () => {
    onDismiss()
    try {
      const {inviteLink} = await generateLinkAndSave('share')
      const {outcome} = await openShareSheet(inviteLink)
      if (outcome === 'copied') showSnackbar({text: t('shared:linkCopied')})
    } catch {
      showSnackbar({text: t('shared:genericError'), variant: 'danger'})
    }
  })
  useEffect(() => void invite(), [])
  return null
}
