import {useIsFocused} from '@react-navigation/native'
import {useSelector} from 'react-redux'
import {useInviteRecommendations} from '@/features/invites/recommendations/useInviteRecommendations'
import {selectUserSettings} from '@/model/auth/settings/userSettingsSelectors'
import {isSettled} from '@/model/data/calls/queryStatus'
import {useCommunityStateQuery} from '@/model/groups/useCommunityStateQuery'
import {useMyContactsByGroupQuery} from '@/model/invites/contacts/useMyContactsByGroupQuery'
import {BadgesApi} from '../../badges/BadgesApi'

/** Whether it is known which strips of people stand in the directory. */
export const useAreStripsKnown = (communityId: string) => {
  const {contactsEnabled = false} = useSelector(selectUserSettings)
  const state = useCommunityStateQuery({communityId})
  const contacts = useMyContactsByGroupQuery({communityId, enabled: useIsFocused()})
  // Asked for only once it is known that the person may invite.
  const {isLoading: areInvitesLoading} = useInviteRecommendations({
    communityId,
    context: 'members',
    enabled: true,
    limit: 3,
  })
  const areFriendsKnown = !contactsEnabled || (isSettled(contacts) && !areInvitesLoading)
  const areBadgesKnown = isSettled(BadgesApi.useCommunityBadges(communityId))
  // What somebody may do tells which strips are for them.
  return isSettled(state) && areBadgesKnown && areFriendsKnown
}
