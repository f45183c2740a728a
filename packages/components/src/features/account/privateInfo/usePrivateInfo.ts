import {useContext} from 'react'
import {useSelector} from 'react-redux'
import {usePrivateInfoQuery} from '@/model/account/privateInfo/usePrivateInfoQuery'
import {selectActiveUserId, selectAuthPhoneNumber} from '@/model/auth/authSelectors'
import {
  selectActiveUserCommunityIds,
  selectActiveUserEmail,
  selectUserSettingsFetched,
} from '@/model/auth/settings/userSettingsSelectors'
import {useZorviAdmin} from '@/model/auth/settings/useZorviAdmin'
import {isLoadingOrPaused} from '@/model/data/calls/queryStatus'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {UserHasCompletedPrivateInfo} from './userHasCompletedPrivateInfo'

const emptyRecord = Object.freeze({})

/**
 * Whether the user has given the private info that the current group asks for. If the answers can't be
 * loaded, they count as complete, so that nobody is blocked by an error.
 */
export const usePrivateInfo = () => {
  const {communityId, communityProfile} = useContext(CommunityContext)
  const communityIds = useSelector(selectActiveUserCommunityIds)
  const email = useSelector(selectActiveUserEmail)
  const hasSettings = useSelector(selectUserSettingsFetched)
  const [isStaff] = useZorviAdmin()
  const phoneNumber = useSelector(selectAuthPhoneNumber)
  const userId = useSelector(selectActiveUserId)
  const query = usePrivateInfoQuery(communityId, userId)

  const isMember = userId !== '' && hasSettings && communityIds.includes(communityId)
  const isExempt = isStaff && !isMember
  const isLoaded = hasSettings && query.isSuccess && communityProfile !== null
  return {
    // After a failed request, a retry doesn't count as loading: the user may already be using the group.
    isLoading: !hasSettings || (isLoadingOrPaused(query) && !query.isFetched),
    userHasCompletedPrivateInfo:
      !isLoaded ||
      isExempt ||
      UserHasCompletedPrivateInfo(
        email,
        phoneNumber,
        communityProfile.newMemberSettings ?? emptyRecord,
        query.data ?? emptyRecord,
      ),
  }
}
