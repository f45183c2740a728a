import {useRef} from 'react'
import {AnalyticsEvent} from '../../../model/analytics/AnalyticsEvent'
import {useLoggingService} from '../../../model/analytics/LoggingContext'
import {randomUuid} from '../../../model/analytics/randomUuid'
import {FirebaseFunctionsCallable} from '../../../model/data/FirebaseFunctionsCallable'
import {useOpenedGroupId} from '../../../model/groups/useOpenedGroupId'
import type {
  MembershipPlanRecord,
  MembershipPlanUpdates,
} from '../../../model/payments/membershipRecords'

/** Makes a plan, or changes the given one. Fails when the back end refuses. */
export const useSavePlan = (plan: MembershipPlanRecord | undefined) => {
  const communityId = useOpenedGroupId()
  const logger = useLoggingService()
  const lastTry = useRef({content: '', requestId: ''})

  /** The same for the same plan: an answer that got lost has made it already. */
  const findRequestId = (updates: MembershipPlanUpdates) => {
    const content = JSON.stringify(updates)
    if (lastTry.current.content !== content) {
      lastTry.current = {content, requestId: randomUuid()}
    }
    return lastTry.current.requestId
  }

  return async (updates: MembershipPlanUpdates) => {
    const type = 'membershipPlan'
    const tier = plan?.id
    try {
      await FirebaseFunctionsCallable(
        plan
          ? {
              logger,
              name: 'api-update',
              payload: {communityId, planId: plan.id ?? '', type, updates},
            }
          : {
              logger,
              name: 'api-create',
              payload: {communityId, plan: updates, requestId: findRequestId(updates), type},
            },
      )
      logger.logEvent(AnalyticsEvent.MembershipTier_SaveSuccess, {tier})
    } catch (error) {
      logger.logEvent(AnalyticsEvent.MembershipTier_SaveError, {tier})
      logger.logError(error, 'create membership tier error', {communityId, tier})
      throw error
    }
  }
}
