import {use, useRef} from 'react'
import {useSelector} from 'react-redux'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {refusalKey} from '@/model/data/calls/refusals'
import {useInitialGroupId} from '@/model/groups/useInitialGroupId'
import type {MembershipPlanRecord} from '@/model/payments/membershipRecords'
import {selectStripeMembershipPlanAssignments} from '@/model/payments/stripeSelectors'
import {assignPlan} from '../assignment/assignPlan'
import {MembershipPlanMembersContext} from './MembershipPlanMembersContext'

/** Moves the selected members to a plan in a single write. They stay selected if it fails. */
export const useMovePlanMembers = () => {
  const logger = useLoggingService()
  const communityId = useInitialGroupId()
  const assignments = useSelector(selectStripeMembershipPlanAssignments)[communityId]
  const [{selectedUserIds}, setState] = use(MembershipPlanMembersContext)
  const isMoving = useRef(false)

  return async (targetPlan: MembershipPlanRecord) => {
    const {id: planId = ''} = targetPlan
    if (!planId || isMoving.current) return
    if (selectedUserIds.size === 0) {
      // Another leader has moved them while the list of plans was open.
      const failureKey = 'shared:noLongerThere'
      setState(state => ({...state, failureKey, planChooserVisible: false, saveState: 'error'}))
      return
    }
    isMoving.current = true
    setState(state => ({...state, planChooserVisible: false, saveState: 'saving', targetPlan}))
    try {
      await assignPlan({assignments, communityId, planId, userIds: [...selectedUserIds]})
      setState(state => ({...state, saveState: 'success', selectedUserIds: new Set()}))
    } catch (error) {
      logger.logError(error, 'error while moving membership tier members', {communityId, planId})
      const failureKey = refusalKey(error) ?? 'planMembers:somethingWentWrongBody'
      setState(state => ({...state, failureKey, saveState: 'error'}))
    } finally {
      isMoving.current = false
    }
  }
}
