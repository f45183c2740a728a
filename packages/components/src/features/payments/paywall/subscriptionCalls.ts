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
  /** as displayed; 0 for today */
  billingStartsAt: number
  communityId: string
  inviteId?: string
  plan: MembershipPlanRecord
  userId: string
}
type PurchaseResponse = {ok?: boolean; paymentIntentClientSecret?: string; status?: string}

/** Whether an active subscription is on the plan, or switches to it with the next period. */
export const isOnPlan = (subscription: SubscriptionRecord | null, plan: MembershipPlanRecord) =>
  subscription !== null &&
  StripeSubscriptionHelper.IsActiveStatus(subscription.status ?? '') &&
  (subscription.nextPeriodPriceId || subscription.priceId) === plan.id

/** Whether the back end has stored a matching subscription; undefined if it can't be reached. */
export const fetchHasSubscription = async (
  userId: string,
  isMatch: (subscription: SubscriptionRecord) => boolean,
) => {
  const subscriptions = await readLatest<Record<string, SubscriptionRecord>>(
    databasePath`/stripe/subscriptions/byUser/${userId}`,
  )
  if (subscriptions === undefined) return undefined
  return Object.values(subscriptions ?? {}).some(isMatch)
}

/** Whether the back end has stored a subscription to the plan; undefined if it can't be reached. */
export const fetchIsOnPlan = (userId: string, plan: MembershipPlanRecord) =>
  fetchHasSubscription(userId, subscription => isOnPlan(subscription, plan))

/** "unclear": the card may have been charged, but the back end can't be reached. */
type Outcome = 'done' | 'unclear'

const resolveOutcome = async (
  isDone: Promise<boolean | undefined>,
  error: unknown,
): Promise<Outcome> => {
  const isStored = await isDone
  if (isStored === false) throw error
  return isStored ? 'done' : 'unclear'
}

/**
 * Buys a plan. Throws only if it certainly wasn't bought: if the response is lost or the authentication seems
 * to fail, the stored subscription decides. Retries are safe, because the back end sells a plan only once.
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
    const {data} = await FirebaseFunctionsCallable<PurchaseResponse | null>({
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
    return resolveOutcome(isBought(), error)
  }
  return resolveOutcome(isBought(), new Error('subscription not created'))
}

/** Moves a subscription to another plan, immediately or with the next period. */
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
  /** the subscription shown next to the new plan */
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
      fetchHasSubscription(
        userId,
        subscription => subscription.id === subscriptionId && isOnPlan(subscription, plan),
      )
    if (!isResponseLost(error)) throw error
    return resolveOutcome(isChanged(), error)
  }
}
