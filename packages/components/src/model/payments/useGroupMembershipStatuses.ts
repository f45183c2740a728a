import {useEffect} from 'react'
import {useSelector} from 'react-redux'
import {selectActiveUserIsAdminInCommunityId} from '@/model/members/memberSelectors'
import {emptyRecord} from '@/model/store/emptyRecord'
import type {RootState} from '@/model/store/RootState'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import type {MembershipStatusRecord} from './membershipRecords'
import {PaymentsFirebase} from './PaymentsFirebase'
import {selectGroupMembershipStatuses} from './stripeSelectors'

/**
 * The membership status of a group's members by user id. Empty for users who don't lead the group: those who did
 * still have outdated statuses on their device. Takes a group id, because leaders may check attendance while
 * another group is active.
 */
export const useGroupMembershipStatuses = (communityId: string) => {
  const dispatch = useAppDispatch()
  useEffect(
    () => dispatch(PaymentsFirebase.PaidMembershipStatusListener_ForGroup(communityId)),
    [communityId, dispatch],
  )
  return useSelector((state: RootState): Record<string, MembershipStatusRecord> =>
    selectActiveUserIsAdminInCommunityId(state, communityId)
      ? selectGroupMembershipStatuses(state, communityId)
      : emptyRecord,
  )
}
