import {CommunityProfileUtils} from '@/model/payments/CommunityProfileUtils'
import type {MembershipPlanRecord, SubscriptionRecord} from '@/model/payments/membershipRecords'
import {DAY} from '@/model/time/durations'
import {decideAction, findSelectedPlan, findShownPlans, PaywallAction} from './paywallDecision'
import {canUpgrade, isPaywallDue, type PaywallInputs} from './paywallRules'

const now = Date.UTC(2026, 4, 20, 12)
beforeEach(() => jest.useFakeTimers({now}))
afterEach(() => jest.useRealTimers())

const group = {
  communityId: 'run',
  membershipAcceptedProductIds: {product: true},
  membershipPlans: {plan: {id: 'plan'}},
  membershipType: 'required',
}
const inputs = (fields: Partial<PaywallInputs> = {}): PaywallInputs => ({
  communityProfile: group,
  isExempt: false,
  member: undefined,
  membership: {status: 'none'},
  stripeUser: null,
  ...fields,
})

it.each<[string, Partial<PaywallInputs>, boolean]>([
  ['a user without a membership', {}, true],
  ['a free membership', {membership: {priceId: 'free', status: 'active'}}, true],
  ['a paid membership', {membership: {status: 'past_due'}}, false],
  ['an exempt role', {isExempt: true}, false],
  [
    'an exempt role from an invite',
    {roleOverride: {benefits: {paidMembershipExempt: true}, id: 'guest'}},
    false,
  ],
  [
    'an accepted product that the user already has',
    {stripeUser: {provisionedProducts: {product: 1}}},
    false,
  ],
  ['a supporting group', {communityProfile: {...group, membershipType: 'supporting'}}, false],
  ['no plans', {communityProfile: {...group, membershipPlans: {}}}, false],
  ['a new member’s free trial', {communityProfile: {...group, freeTrialNumDays: 3}}, false],
  [
    'an expired trial',
    {communityProfile: {...group, freeTrialNumDays: 3}, membership: {status: 'trial_expired'}},
    true,
  ],
  [
    'a trial extended by an admin',
    {stripeUser: {freeTrialOverrides: {run: {freeTrialEnd: now + DAY}}}},
    false,
  ],
  [
    'a trial that starts with the launch',
    {
      communityProfile: {...group, freeTrialNumDays: 7, membershipLaunchedAt: now - 5 * DAY},
      member: {timestampFirstJoined: now - 300 * DAY},
    },
    false,
  ],
])('decides on the paywall for %s', (_, fields, isDue) =>
  expect(isPaywallDue(inputs(fields))).toBe(isDue),
)

it.each([
  ['starts for new members', {status: 'none'}, 3],
  ['lasts until its stored end', {currentPeriodEndTimestamp: now + DAY, status: 'trialing'}, 1],
  ['doesn’t restart after it has expired', {status: 'trial_expired'}, 0],
  ['isn’t offered to former subscribers', {status: 'canceled_unpaid'}, 0],
] as const)('a free trial %s', (_, membership, days) =>
  expect(
    CommunityProfileUtils.FreeTrialDuration({
      communityProfile: {...group, freeTrialNumDays: 3},
      member: undefined,
      membership,
      stripeUser: null,
    }),
  ).toBe(days),
)

it.each<[string, Partial<PaywallInputs>, boolean]>([
  ['a user on a trial', {membership: {status: 'trialing'}}, true],
  [
    'a member of a supporting group',
    {communityProfile: {...group, membershipType: 'supporting'}},
    true,
  ],
  ['a user who has to pay', {}, false],
])('decides whether to offer a membership to %s', (_, fields, isOffered) =>
  expect(canUpgrade(inputs(fields))).toBe(isOffered),
)

const plan = (
  amountInCents: number,
  fields: Partial<MembershipPlanRecord> = {},
  interval: 'month' | 'year' = 'month',
): MembershipPlanRecord => ({
  id: String(amountInCents),
  price: {amountInCents, interval},
  ...fields,
})
const chosen: SubscriptionRecord = {id: 'sub', priceId: '500', source: 'user'}

it.each<
  [string, MembershipPlanRecord | undefined, SubscriptionRecord | null, number, PaywallAction]
>([
  ['starts a first membership', plan(900), null, 0, PaywallAction.START_SUBSCRIPTION],
  [
    'starts a membership after a default one',
    plan(900),
    {...chosen, source: 'default'},
    500,
    PaywallAction.START_SUBSCRIPTION,
  ],
  [
    'requests approval',
    plan(900, {requiresApproval: true}),
    chosen,
    500,
    PaywallAction.REQUEST_APPROVAL,
  ],
  ['upgrades to a more expensive plan', plan(900), chosen, 500, PaywallAction.UPGRADE_SUBSCRIPTION],
  ['upgrades from a free plan', plan(900), chosen, 0, PaywallAction.FREE_TO_PAID],
  [
    'changes the billing interval',
    plan(900, {}, 'year'),
    chosen,
    500,
    PaywallAction.CHANGE_SUBSCRIPTION_PRICE,
  ],
  ['changes to a cheaper plan', plan(300), chosen, 500, PaywallAction.CHANGE_SUBSCRIPTION_PRICE],
  ['does nothing without a plan', undefined, chosen, 500, PaywallAction.NONE],
])('the button %s', (_, selectedPlan, subscription, currentPrice, action) =>
  expect(decideAction({currentPlan: plan(currentPrice), selectedPlan, subscription})).toBe(action),
)

it('keeps the chosen plan when the list changes, and selects none if it is removed', () => {
  const [small, large] = [plan(300, {roleIds: {singer: true}}), plan(900)]
  expect(findSelectedPlan([small, large], '')).toBe(small)
  expect(findSelectedPlan([large, small], '300')).toBe(small)
  expect(findSelectedPlan([large], '300')).toBeUndefined()
  expect(findShownPlans([small, large], 'singer')).toEqual([small])
})
