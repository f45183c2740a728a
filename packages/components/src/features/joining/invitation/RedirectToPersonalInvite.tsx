import {useEffect} from 'react'
import {useSelector} from 'react-redux'
import {selectPersonalInviteIds} from '@/model/auth/settings/userSettingsSelectors'
import {shownInvites} from '@/model/invites/shownInvites'
import {usePersonalInviteQuery} from '@/model/invites/usePersonalInviteQuery'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useHasOpenOverlay} from '@/ui/overlays/layers/openOverlays'
import {useIsJoinUnderWay} from '../join/joinsUnderWay'

/**
 * Opens the person's own invitation to a group whose page they came to. One that arrives while they
 * answer what the group asks waits until they are done and their request is sent.
 */
export function RedirectToPersonalInvite({communityId}: {communityId: string}) {
  const inviteIds = useSelector(selectPersonalInviteIds)
  return inviteIds.map(inviteId => (
    <OneRedirect communityId={communityId} inviteId={inviteId} key={inviteId} />
  ))
}

function OneRedirect({communityId, inviteId}: {communityId: string; inviteId: string}) {
  const navigation = useZorviNavigation()
  const {data: invite} = usePersonalInviteQuery(inviteId)
  const hasOpenOverlay = useHasOpenOverlay()
  const isJoinUnderWay = useIsJoinUnderWay()
  const isTheirs = communityId !== '' && invite?.communityId === communityId
  const isDue = isTheirs && !hasOpenOverlay && !isJoinUnderWay
  useEffect(() => {
    if (!isDue || shownInvites.has(inviteId)) return
    shownInvites.add(inviteId)
    navigation.goToDeepLink(ZorviLinks.PersonalInviteScreen(inviteId))
  }, [inviteId, isDue, navigation])
  return null
}
