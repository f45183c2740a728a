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
const situation = (fields: Partial<PaywallInputs> = {}): PaywallInputs => ({
  communityProfile: group,
  isExempt: false,
  member: undefined,
  membership: {status: 'none'},
  stripeUser: null,
  ...fields,
})

it.each<[string, Partial<PaywallInputs>, boolean]>([
  ['nobody has paid', {}, true],
  ['a free membership', {membership: {priceId: 'free', status: 'active'}}, true],
  ['a paid membership', {membership: {status: 'past_due'}}, false],
  ['a role that need not pay', {isExempt: true}, false],
  [
    'a role that an invite brings',
    {roleOverride: {benefits: {paidMembershipExempt: true}, id: 'guest'}},
    false,
  ],
  ['a product held elsewhere', {stripeUser: {provisionedProducts: {product: 1}}}, false],
  ['a supporting group', {communityProfile: {...group, membershipType: 'supporting'}}, false],
  ['no plans', {communityProfile: {...group, membershipPlans: {}}}, false],
  ['a trial that runs', {communityProfile: {...group, freeTrialNumDays: 3}}, false],
  [
    'a trial that is over, though newcomers get one',
    {communityProfile: {...group, freeTrialNumDays: 3}, membership: {status: 'trial_expired'}},
    true,
  ],
  [
    'a trial that an admin made longer',
    {stripeUser: {freeTrialOverrides: {run: {freeTrialEnd: now + DAY}}}},
    false,
  ],
  [
    'a trial counted from the launch',
    {
      communityProfile: {...group, freeTrialNumDays: 7, membershipLaunchedAt: now - 5 * DAY},
      member: {timestampFirstJoined: now - 300 * DAY},
    },
    false,
  ],
])('decides on the paywall for %s', (_, fields, isDue) =>
  expect(isPaywallDue(situation(fields))).toBe(isDue),
)

it.each([
  ['begins for newcomers', {status: 'none'}, 3],
  [
    'goes on as long as it was given',
    {currentPeriodEndTimestamp: now + DAY, status: 'trialing'},
    1,
  ],
  ['is over for good, whoever ended it', {status: 'trial_expired'}, 0],
  ['is not given to whoever has paid before', {status: 'canceled_unpaid'}, 0],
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
  ['somebody in a trial', {membership: {status: 'trialing'}}, true],
  [
    'a member of a group that only asks for support',
    {communityProfile: {...group, membershipType: 'supporting'}},
    true,
  ],
  ['somebody who has to pay anyway', {}, false],
])('decides whether there is an offer for %s', (_, fields, isOffered) =>
  expect(canUpgrade(situation(fields))).toBe(isOffered),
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
  ['starts without a membership', plan(900), null, 0, PaywallAction.START_SUBSCRIPTION],
  [
    'starts after one that the group gave',
    plan(900),
    {...chosen, source: 'default'},
    500,
    PaywallAction.START_SUBSCRIPTION,
  ],
  [
    'asks for approval first',
    plan(900, {requiresApproval: true}),
    chosen,
    500,
    PaywallAction.REQUEST_APPROVAL,
  ],
  ['upgrades', plan(900), chosen, 500, PaywallAction.UPGRADE_SUBSCRIPTION],
  ['pays for the first time', plan(900), chosen, 0, PaywallAction.FREE_TO_PAID],
  [
    'changes the rhythm',
    plan(900, {}, 'year'),
    chosen,
    500,
    PaywallAction.CHANGE_SUBSCRIPTION_PRICE,
  ],
  ['changes to less', plan(300), chosen, 500, PaywallAction.CHANGE_SUBSCRIPTION_PRICE],
  ['does nothing without a plan', undefined, chosen, 500, PaywallAction.NONE],
])('the button %s', (_, selectedPlan, subscription, currentPrice, action) =>
  expect(decideAction({currentPlan: plan(currentPrice), selectedPlan, subscription})).toBe(action),
)

it('sells the plan that was tapped or none, whatever becomes of the list', () => {
  const [small, large] = [plan(300, {roleIds: {singer: true}}), plan(900)]
  expect(findSelectedPlan([small, large], '')).toBe(small)
  expect(findSelectedPlan([large, small], '300')).toBe(small)
  expect(findSelectedPlan([large], '300')).toBeUndefined()
  expect(findShownPlans([small, large], 'singer')).toEqual([small])
})
