import {use} from 'react'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {IncrementCommunityInteraction} from '@/model/analytics/counters'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {CommunityContext} from '@/model/groups/CommunityContext'
import type {CommunityMemberChanges} from '@/model/groups/communityRecords'
import {useUpdateCommunityMemberMutation} from '@/model/members/updateCommunityMember'
import {useAppDispatch} from '@/model/store/useAppDispatch'

/** The fields that an admin edits, without the member's roles. */
export type MemberForm = {isRep: boolean; title: string}

type RoleChanges = {addedRoleIds?: string[]; removedRoleIds?: string[]}

export const useSaveMember = (memberId: string) => {
  const {communityId} = use(CommunityContext)
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const {mutateAsync: update} = useUpdateCommunityMemberMutation(communityId, memberId)

  return async (
    {isRep, title}: Partial<MemberForm>,
    roleChanges: RoleChanges,
    asRead: CommunityMemberChanges['asRead'],
  ) => {
    logger.logEvent(AnalyticsEvent.SUBMIT_START)
    void dispatch(IncrementCommunityInteraction(communityId, 'ManageMember_Save'))
    try {
      await update({
        ...roleChanges,
        // The member has to accept first.
        ...(isRep !== undefined && {ambassadorStatus: isRep ? 'pending' : null}),
        ...(title !== undefined && {title}),
        asRead,
        communityId,
        memberUserId: memberId,
        type: 'communityMember',
      })
      logger.logEvent(AnalyticsEvent.SUBMIT_SUCCESS)
    } catch (error) {
      logger.logEvent(AnalyticsEvent.SUBMIT_ERROR)
      throw error
    }
  }
}
