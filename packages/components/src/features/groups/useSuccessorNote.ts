import {useSelector} from 'react-redux'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {findSuccessor} from '@/model/groups/leaving/findSuccessor'
import {useGroupMembers} from '@/model/members/useGroupMembers'
import {useTranslation} from '@/translations/useTranslation'

/** Tells a group's only admin who leads it once they have left; '' for everybody else. */
export const useSuccessorNote = (communityId: string) => {
  const {t} = useTranslation()
  const members = useGroupMembers(communityId)
  const successorId = findSuccessor(members, useSelector(selectActiveUserId))
  const name = successorId && members[successorId]?.fullName
  return name ? t('groupSettings:successor', {name}) : ''
}
