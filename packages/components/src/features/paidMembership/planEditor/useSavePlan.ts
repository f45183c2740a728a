import {useState} from 'react'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {randomUuid} from '@/model/device/randomUuid'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {useInitialGroupId} from '@/model/groups/useInitialGroupId'
import type {MembershipPlanRecord, MembershipPlanUpdates} from '@/model/payments/membershipRecords'

/** Makes a plan, or changes the given one. Fails when the back end refuses. */
export const useSavePlan = (plan: MembershipPlanRecord | undefined) => {
  const communityId = useInitialGroupId()
  const logger = useLoggingService()
  // One form makes one plan, also when answers got lost and something was changed in between.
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
