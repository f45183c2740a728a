import type {LoggingService} from '@/model/analytics/LoggingService'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {isResponseLost, readLatest} from '@/model/data/calls/lostResponses'
import {databasePath} from '@/model/data/database/databasePath'
import {
  type MembershipPlanRecord,
  PriceAssignmentSource,
  type SubscriptionRecord,
} from '@/model/payments/membershipRecords'
import {StripeSubscriptionHelper} from '@/model/payments/membershipRules'
import {readPlanTerms} from '@/model/payments/planTerms'

type Purchase = {
  /** as it was shown; 0 for today */
  billingStartsAt: number
  communityId: string
  inviteId?: string
  plan: MembershipPlanRecord
  userId: string
}
type PurchaseAnswer = {ok?: boolean; paymentIntentClientSecret?: string; status?: string}

/** Whether the plan is held, or settled for the next period. */
export const isOnPlan = (subscription: SubscriptionRecord | null, plan: MembershipPlanRecord) =>
  subscription !== null &&
  StripeSubscriptionHelper.IsActiveStatus(subscription.status ?? '') &&
  (subscription.nextPeriodPriceId || subscription.priceId) === plan.id

/** Whether the back end holds such a subscription, whatever the app was told; undefined when it can't be asked. */
export const fetchHasSubscription = async (
  userId: string,
  isWanted: (subscription: SubscriptionRecord) => boolean,
) => {
  const subscriptions = await readLatest<Record<string, SubscriptionRecord>>(
    databasePath`/stripe/subscriptions/byUser/${userId}`,
  )
  if (subscriptions === undefined) return undefined
  return Object.values(subscriptions ?? {}).some(isWanted)
}

/** The record's word after a line that broke; undefined while nobody can be asked. */
export const fetchIsOnPlan = (userId: string, plan: MembershipPlanRecord) =>
  fetchHasSubscription(userId, one => isOnPlan(one, plan))

/** "unclear": the card may have been charged, and nobody can be asked. */
type Outcome = 'done' | 'unclear'

const conclude = async (isDone: Promise<boolean | undefined>, error: unknown): Promise<Outcome> => {
  const isKnown = await isDone
  if (isKnown === false) throw error
  return isKnown ? 'done' : 'unclear'
}

/**
 * Buys a plan, and fails when it surely isn't bought. The back end sells it once, however often it is asked,
 * and has the last word: an answer may get lost, and a phone may miss how an authentication ended.
 */
export const createSubscription = async ({
  handleNextAction,
  logger,
  purchase: {billingStartsAt, communityId, inviteId, plan, userId},
}: {
  handleNextAction: (clientSecret: string) => Promise<boolean>
  logger: LoggingService
  purchase: Purchase
}): Promise<Outcome> => {
  const isBought = () => fetchIsOnPlan(userId, plan)
  try {
    const {data} = await FirebaseFunctionsCallable<PurchaseAnswer | null>({
      logger,
      name: 'stripe-createSubscription',
      payload: {
        communityId,
        ...readPlanTerms(plan),
        billingStartsAt,
        inviteId,
        priceId: plan.id ?? '',
        source: PriceAssignmentSource.User,
      },
    })
    const {ok = false, paymentIntentClientSecret, status} = data ?? {}
    if (ok) return 'done'
    if (status !== 'incomplete' || !paymentIntentClientSecret) {
      throw new Error('subscription not created')
    }
    if (await handleNextAction(paymentIntentClientSecret)) return 'done'
  } catch (error) {
    if (!isResponseLost(error)) throw error
    return conclude(isBought(), error)
  }
  return conclude(isBought(), new Error('subscription not created'))
}

/** Moves a subscription to another plan, at once or with the next period. */
export const changeSubscriptionPrice = async ({
  billingStartsAt,
  communityId,
  logger,
  plan,
  subscription: {currentPeriodEndTimestamp, id: subscriptionId = '', priceId},
  userId,
}: {
  billingStartsAt: number
  communityId: string
  logger: LoggingService
  plan: MembershipPlanRecord
  /** the one that was shown beside the new plan */
  subscription: SubscriptionRecord
  userId: string
}): Promise<Outcome> => {
  try {
    await FirebaseFunctionsCallable({
      logger,
      name: 'stripe-changeSubscriptionPrice',
      payload: {
        communityId,
        ...readPlanTerms(plan),
        billingStartsAt,
        currentPeriodEndTimestamp,
        currentPriceId: priceId,
        subscriptionId,
        tierId: plan.id ?? '',
      },
    })
    return 'done'
  } catch (error) {
    const isChanged = () =>
      fetchHasSubscription(userId, one => one.id === subscriptionId && isOnPlan(one, plan))
    if (!isResponseLost(error)) throw error
    return conclude(isChanged(), error)
  }
}
