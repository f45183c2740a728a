import type {LoggingService} from '@/model/analytics/LoggingService'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {isAnswerLost, readNow} from '@/model/data/calls/lostAnswers'
import {databasePath} from '@/model/data/database/databasePath'
import {
  type MembershipPlanRecord,
  PriceAssignmentSource,
  type SubscriptionRecord,
} from '@/model/payments/membershipRecords'
import {StripeSubscriptionHelper} from '@/model/payments/membershipRules'

type Purchase = {
  communityId: string
  inviteId?: string
  plan: MembershipPlanRecord
  userId: string
}
type PurchaseAnswer = {ok?: boolean; paymentIntentClientSecret?: string; status?: string}

/** The back end charges no other one: it may have changed since the person read it. */
const readShownFee = ({firstIntervalAdjustment}: MembershipPlanRecord) =>
  firstIntervalAdjustment?.amountInCents ?? 0

/** Whether the back end holds such a subscription, whatever the app was told. */
const holdsPlan = async (
  userId: string,
  isWanted: (subscription: SubscriptionRecord) => boolean,
) => {
  const subscriptions = await readNow<Record<string, SubscriptionRecord>>(
    databasePath`/stripe/subscriptions/byUser/${userId}`,
  )
  return Object.values(subscriptions ?? {}).some(
    one => StripeSubscriptionHelper.IsActiveStatus(one.status ?? '') && isWanted(one),
  )
}

/**
 * Buys a plan, and fails unless it is bought. The back end sells it once, however often it is asked,
 * and has the last word: an answer may get lost, and a phone may miss how an authentication ended.
 */
export const createSubscription = async ({
  handleNextAction,
  logger,
  purchase: {communityId, inviteId, plan, userId},
}: {
  handleNextAction: (clientSecret: string) => Promise<boolean>
  logger: LoggingService
  purchase: Purchase
}) => {
  const isBought = () => holdsPlan(userId, ({priceId}) => priceId === plan.id)
  try {
    const {data} = await FirebaseFunctionsCallable<PurchaseAnswer | null>({
      logger,
      name: 'stripe-createSubscription',
      payload: {
        communityId,
        initiationFeeInCents: readShownFee(plan),
        inviteId,
        priceId: plan.id ?? '',
        source: PriceAssignmentSource.User,
      },
    })
    const {ok = false, paymentIntentClientSecret, status} = data ?? {}
    if (ok) return
    if (status !== 'incomplete' || !paymentIntentClientSecret) {
      throw new Error('subscription not created')
    }
    if (await handleNextAction(paymentIntentClientSecret)) return
    if (!(await isBought())) throw new Error('subscription not created')
  } catch (error) {
    if (!isAnswerLost(error) || !(await isBought())) throw error
  }
}

/** Moves a subscription to another plan, at once or with the next period. */
export const changeSubscriptionPrice = async ({
  communityId,
  logger,
  plan,
  subscriptionId,
  userId,
}: {
  communityId: string
  logger: LoggingService
  plan: MembershipPlanRecord
  subscriptionId: string
  userId: string
}) => {
  try {
    await FirebaseFunctionsCallable({
      logger,
      name: 'stripe-changeSubscriptionPrice',
      payload: {
        communityId,
        initiationFeeInCents: readShownFee(plan),
        subscriptionId,
        tierId: plan.id ?? '',
      },
    })
  } catch (error) {
    const isChanged = () =>
      holdsPlan(
        userId,
        ({id, nextPeriodPriceId, priceId}) =>
          id === subscriptionId && (nextPeriodPriceId ?? priceId) === plan.id,
      )
    if (!isAnswerLost(error) || !(await isChanged())) throw error
  }
}
