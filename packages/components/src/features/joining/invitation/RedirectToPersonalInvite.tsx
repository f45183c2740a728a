import {useEffect} from 'react'
import {useSelector} from 'react-redux'
import {selectPersonalInviteIds} from '../../../model/auth/settings/userSettingsSelectors'
import {shownInviteIds} from '../../../model/invites/shownInvites'
import {usePersonalInviteQuery} from '../../../model/invites/usePersonalInviteQuery'
import {ZorviLinks} from '../../../model/navigation/links/ZorviLinks'
import {useZorviNavigation} from '../../../model/navigation/useZorviNavigation'

/** Opens the person's own invitation to a group whose page they came to. */
export function RedirectToPersonalInvite({communityId}: {communityId: string}) {
  const inviteIds = useSelector(selectPersonalInviteIds)
  return inviteIds.map(inviteId => (
    <OneRedirect communityId={communityId} inviteId={inviteId} key={inviteId} />
  ))
}

function OneRedirect({communityId, inviteId}: {communityId: string; inviteId: string}) {
  const navigation = useZorviNavigation()
  const {data: invite} = usePersonalInviteQuery(inviteId)
  const isForGroup = communityId !== '' && invite?.communityId === communityId
  useEffect(() => {
    if (!isForGroup || shownInviteIds.has(inviteId)) return
    shownInviteIds.add(inviteId)
    navigation.goToDeepLink(ZorviLinks.PersonalInviteScreen(inviteId))
  }, [inviteId, isForGroup, navigation])
  return null
}
