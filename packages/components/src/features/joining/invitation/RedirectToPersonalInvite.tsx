import {useContext, useEffect} from 'react'
import {useSelector} from 'react-redux'
import {selectPersonalInviteIds} from '@/model/auth/settings/userSettingsSelectors'
import type {PersonalInvite} from '@/model/invites/personalInvite'
import {shownInvites, useIsInviteCelebrated, useIsInviteShown} from '@/model/invites/shownInvites'
import {usePersonalInviteQuery} from '@/model/invites/usePersonalInviteQuery'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useHasOpenOverlay} from '@/ui/overlays/layers/openOverlays'
import {ScreenInViewContext} from '@/ui/overlays/layers/screenInView'
import {useIsJoinPending} from '../join/pendingJoins'

type RedirectToPersonalInviteProps = {
  communityId: string
  /** Called with an invitation that has already been opened, and with nothing once it is answered. */
  onOpenedBefore: (invite: PersonalInvite | undefined) => void
}

/**
 * Opens the user's personal invitation to the group whose page they visit. Waits while a screen or an
 * overlay covers the page or the user is joining, so that no entered data is lost.
 */
export function RedirectToPersonalInvite(props: RedirectToPersonalInviteProps) {
  const inviteIds = useSelector(selectPersonalInviteIds)
  return inviteIds.map(inviteId => <OneRedirect {...props} inviteId={inviteId} key={inviteId} />)
}

function OneRedirect({
  communityId,
  inviteId,
  onOpenedBefore,
}: RedirectToPersonalInviteProps & {inviteId: string}) {
  const navigation = useZorviNavigation()
  const {data: invite} = usePersonalInviteQuery(inviteId)
  const isCelebrated = useIsInviteCelebrated()
  const isCovered = useHasOpenOverlay() && !isCelebrated
  const isJoinPending = useIsJoinPending()
  const isInView = useContext(ScreenInViewContext)
  const isForGroup = communityId !== '' && invite?.communityId === communityId
  const shouldOpen = isForGroup && isInView && !isCovered && !isJoinPending
  useEffect(() => {
    if (!shouldOpen || shownInvites.has(inviteId)) return
    shownInvites.add(inviteId)
    navigation.goToDeepLink(ZorviLinks.PersonalInviteScreen(inviteId))
  }, [inviteId, shouldOpen, navigation])

  const openedInvite = (useIsInviteShown(inviteId) && isForGroup && invite) || undefined
  useEffect(() => {
    if (!openedInvite) return undefined
    onOpenedBefore(openedInvite)
    return () => onOpenedBefore(undefined)
  }, [onOpenedBefore, openedInvite])
  return null
}
