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

const nothing = Object.freeze({})

/**
 * Whether the person has told the surrounding group what it asks for. Nobody is held up by answers that
 * could not be read: they count as complete until the record says otherwise.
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
  const isKnown = hasSettings && query.isSuccess && communityProfile !== null
  return {
    // One that failed is tried again later, which must not hold up whoever has gone on.
    isLoading: !hasSettings || (isLoadingOrPaused(query) && !query.isFetched),
    userHasCompletedPrivateInfo:
      !isKnown ||
      isExempt ||
      UserHasCompletedPrivateInfo(
        email,
        phoneNumber,
        communityProfile.newMemberSettings ?? nothing,
        query.data ?? nothing,
      ),
  }
}
