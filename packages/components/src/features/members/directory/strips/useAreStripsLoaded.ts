import {useIsFocused} from '@react-navigation/native'
import {useSelector} from 'react-redux'
import {useInviteRecommendations} from '@/features/invites/recommendations/useInviteRecommendations'
import {selectUserSettings} from '@/model/auth/settings/userSettingsSelectors'
import {isSettled} from '@/model/data/calls/queryStatus'
import {useCommunityStateQuery} from '@/model/groups/useCommunityStateQuery'
import {useMyContactsByGroupQuery} from '@/model/invites/contacts/useMyContactsByGroupQuery'
import {BadgesApi} from '../../badges/BadgesApi'

/** Whether all data that decides which strips the directory shows has loaded. */
export const useAreStripsLoaded = (communityId: string) => {
  const {contactsEnabled = false} = useSelector(selectUserSettings)
  const state = useCommunityStateQuery({communityId})
  const contacts = useMyContactsByGroupQuery({communityId, enabled: useIsFocused()})
  // Fetched only after the group's permissions have loaded and allow the user to invite.
  const {isLoading: areInvitesLoading} = useInviteRecommendations({
    communityId,
    context: 'members',
    enabled: true,
    limit: 3,
  })
  const areContactsLoaded = !contactsEnabled || (isSettled(contacts) && !areInvitesLoading)
  const areBadgesLoaded = isSettled(BadgesApi.useCommunityBadges(communityId))
  // The permissions in `state` decide which strips the user sees.
  return isSettled(state) && areBadgesLoaded && areContactsLoaded
}
