import {useState} from 'react'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {randomUuid} from '@/model/device/randomUuid'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {useInitialGroupId} from '@/model/groups/useInitialGroupId'
import type {MembershipPlanRecord, MembershipPlanUpdates} from '@/model/payments/membershipRecords'

/** Creates a plan, or updates the given one. Throws if the back end rejects it. */
export const useSavePlan = (plan: MembershipPlanRecord | undefined) => {
  const communityId = useInitialGroupId()
  const logger = useLoggingService()
  // Retries reuse the id, so that a form creates a single plan even if a response is lost.
  const [requestId] = useState(randomUuid)

  return async (updates: MembershipPlanUpdates, asRead: MembershipPlanUpdates) => {
    const type = 'membershipPlan'
    const tier = plan?.id
    try {
      await FirebaseFunctionsCallable({
        logger,
        ...(plan
          ? {
              name: 'api-update',
              payload: {asRead, communityId, planId: plan.id ?? '', type, updates},
            }
          : {
              name: 'api-create',
              payload: {communityId, plan: updates, requestId, type},
            }),
      })
      logger.logEvent(AnalyticsEvent.MembershipTier_SaveSuccess, {tier})
    } catch (error) {
      logger.logEvent(AnalyticsEvent.MembershipTier_SaveError, {tier})
      logger.logError(error, 'create membership tier error', {communityId, tier})
      throw error
    }
  }
}
