/*
 * Supplies the weighted random actions on paid memberships: what members do in the app, what the
 * leader changes, and what only happens with time or at Stripe. Buying and changing plans first
 * computes the checkout as the app would show it, then records these terms for the payer and calls
 * the back end with them. A checkout can also stay open on the payer over several steps, so it may
 * be submitted after plans or subscriptions have changed. As steps are replayed on new states,
 * random choices are made in `createStep`, and plans and role ids are looked up in `run`.
 */
import {readPlanTerms} from '../../../components/src/model/payments/planTerms.ts'
import {DAY} from '../durations.ts'
import {planRequestPath, subscriptionsPath} from '../payments/memberships.ts'
import type {Plan, Subscription} from '../payments/paymentRecords.ts'
import {monthsOf} from '../payments/periods.ts'
import {authenticateIntent, confirmIntent} from '../payments/provider/provider.ts'
import {clock} from './findViolations.ts'
import type {PickItem, Step} from './findViolations.ts'
import {feeOf, leader, planNames, priceOf} from './MembershipState.ts'
import type {MembershipState, PlanCheckout} from './MembershipState.ts'
import {cardNames} from './SimulatedWorld.ts'

/**
 * Lacks the kind, which is the same for all steps of an action.
 */
type ActionStep = Omit<Step<MembershipState>, 'kind'>
export type Action = {
  /** whether the leader acts instead of the member */
  isLeaders?: true
  /**
   * Several actions may share a kind, such as the two ways to assign a plan. Violations that
   * differ only in this are then grouped together.
   */
  kind: string
  /**
   * The name is the member concerned, even if the leader acts. Actions on the whole group ignore
   * it.
   */
  createStep: (name: string, pick: PickItem) => ActionStep
  weight: number
}

/** The price difference for the rest of the period. */
function getUpgradePrice(plan: Plan, currentPlan: Plan, subscription: Subscription) {
  // Example in the same interval: from 900 to 2500 cents with half of the period left, the price
  // is 2500 × 0.5 − 900 × 0.5 = 800.
  const {currentPeriodEndTimestamp: end, currentPeriodStartTimestamp: start} = subscription
  // The share of the period that is left, kept between 0 and 1: a period that is already over
  // gives no credit, rather than a negative one.
  const left = Math.max(0, Math.min(1, (end - clock.time) / (end - start)))
  const isSameInterval = monthsOf(currentPlan) === monthsOf(plan)
  // A plan with another interval starts a period of its own, so its full price counts and only the
  // rest of the current plan is deducted: 10000 − 900 × 0.5 = 9550 cents. Rounding comes last, to
  // have whole cents.
  return Math.round(
    (isSameInterval ? priceOf(plan) * left : priceOf(plan)) - priceOf(currentPlan) * left,
  )
}

/** Opens the checkout of a plan; undefined if the app doesn't offer it. */
function openCheckout(
  state: MembershipState,
  name: string,
  planName: string,
): PlanCheckout | undefined {
  // The plan is looked up when the step runs, since it may have been deleted or replaced by then.
  // An outdated copy takes precedence, as a phone may still show the terms from before a change.
  const offer = state.findOfferedPlan(planName)
  const plan = offer && (state.outdatedPlans[offer.id] ?? offer)
  // The next checkout shows the current plans.
  state.outdatedPlans = {}
  if (!plan) return undefined
  const {subscription, plan: currentPlan} = state.readMember(name)
  const [fee, price] = [feeOf(plan), priceOf(plan)]
  // A start of 0 means that billing begins at once. A later time is only used if free access ends
  // in the future.
  const freeAccessUntil = state.readFreeUntil(name)
  const billingStartsAt = freeAccessUntil > clock.time ? freeAccessUntil : 0
  const first = {billingStartsAt, cents: fee + price}
  const checkout = {subscription, plan}
  // Without a subscription, the initiation fee comes on top of the first price: 700 + 2500 gives
  // 3200 cents.
  if (!subscription) return {...checkout, ...first, kind: 'buys'}
  // The app offers no plan change to exempt members, or to those with a one-time plan.
  if (
    subscription.paused ||
    !currentPlan ||
    (!priceOf(currentPlan) && feeOf(currentPlan)) ||
    currentPlan.id === plan.id
  ) {
    // A one-time plan is one with a fee but no price. A free plan has neither, so its members do
    // get past this point.
    return undefined
  }
  // Changing from a free plan to one that costs something is like a first purchase: with the fee,
  // and after any free access.
  if (!priceOf(currentPlan) && fee + price > 0) return {...checkout, ...first, kind: 'changes plan'}
  // Only a higher price in the same interval counts as an upgrade.
  const isUpgrade =
    currentPlan.price?.interval === plan.price?.interval && price > priceOf(currentPlan)
  // An upgrade is charged at once, for the difference. Any other change waits for the end of the
  // current period and then costs the full new price. The initiation fee isn't part of either
  // amount.
  const billing = isUpgrade
    ? {
        billingStartsAt: 0,
        cents: getUpgradePrice(plan, currentPlan, subscription),
        upgradedPlan: currentPlan,
      }
    : {billingStartsAt: subscription.currentPeriodEndTimestamp, cents: price}
  return {...checkout, ...billing, kind: 'changes plan'}
}

/** Presses the button of an open checkout, whose terms are then the last shown ones. */
async function submitCheckout(
  state: MembershipState,
  name: string,
  checkout: PlanCheckout | undefined,
) {
  // There may be no open checkout, for example because the plan wasn't offered when the member
  // opened it.
  if (!checkout) return
  const {billingStartsAt, kind, subscription, plan, upgradedPlan} = checkout
  const payer = state.getPayer(name)
  // For upgrades, the app shows both plans but no total, so the current difference applies.
  const cents =
    subscription && upgradedPlan
      ? getUpgradePrice(plan, upgradedPlan, subscription)
      : checkout.cents
  // Recorded before the call, so that the payer's terms are already known when the call leads to a
  // charge.
  payer.recordShownTerms({...checkout, cents})
  state.currentAction = {by: name, kind}
  // Sends the terms as the member saw them, even if the plan has changed since the checkout was
  // opened.
  const shownTerms = {...readPlanTerms(plan), billingStartsAt}
  /** The app reloads the checkout after an error. */
  const reloadTerms = () => {
    // If the plan is no longer offered, no new terms are shown and the recorded ones remain the
    // last.
    const reloaded = openCheckout(state, name, plan.name ?? '')
    if (reloaded) payer.recordShownTerms(reloaded)
  }
  // Depends on the subscription at the time the checkout was opened, not on the current one: a
  // member who has subscribed since still sends a purchase.
  if (!subscription) {
    const purchase = {...shownTerms, priceId: plan.id, source: 'user'}
    // Read before the call, to tell afterwards whether the call created a subscription or found an
    // existing one.
    const previousId = state.readMember(name).subscription?.id
    const {error, result} = await state.callAs<{status: string}>(
      name,
      'stripe-createSubscription',
      purchase,
    )
    if (error) reloadTerms()
    // If the member has already subscribed on another phone, nothing changes.
    const isNew = state.readMember(name).subscription?.id !== previousId
    // A new subscription on trial starts with this fee alone, so the fees shown earlier are
    // dropped. A plan change during a trial adds its fee to them instead.
    if (result?.status === 'trialing' && isNew) payer.shownFees = {[plan.id]: feeOf(plan)}
    return
  }
  // A plan that a leader has already assigned has no initiation fee.
  const isAssigned = state.readMember(name).subscription?.nextPeriodPriceId === plan.id
  // `isAssigned` is read before this call, since the call can change the next plan. The price and
  // the end of the period come from the checkout, so a late submission sends the values of that
  // time.
  const {error} = await state.callAs(name, 'stripe-changeSubscriptionPrice', {
    ...shownTerms,
    currentPeriodEndTimestamp: subscription.currentPeriodEndTimestamp,
    currentPriceId: subscription.priceId,
    subscriptionId: subscription.id,
    tierId: plan.id,
  })
  if (error) reloadTerms()
  else if (!isAssigned && state.readMember(name).subscription?.status === 'trialing') {
    // Only noted for a trial, and not if the leader had already assigned this plan, because no fee
    // applies then.
    payer.shownFees[plan.id] = feeOf(plan)
  }
}

/**
 * Opens and submits in the same step, so nothing can change between the two.
 */
const openAndSubmit = async (
  state: MembershipState,
  name: string,
  planName: string,
  kind: string,
) => {
  const checkout = openCheckout(state, name, planName)
  // Does nothing if the checkout is of the other kind. Members with a subscription never “buy”
  // here, so the description of a step stays true. The kinds have to match those set by
  // `openCheckout`.
  if (checkout?.kind === kind) await submitCheckout(state, name, checkout)
}

/** Actions of members. */
const memberActions: Action[] = [
  {
    kind: 'buys',
    createStep: (name, pick) => {
      // Only the name is chosen here. Which plan has this name is decided when the step runs.
      const planName = pick(planNames)
      return {
        run: state => openAndSubmit(state, name, planName, 'buys'),
        description: `${name} buys “${planName}”`,
      }
    },
    weight: 6,
  },
  {
    kind: 'changes plan',
    createStep: (name, pick) => {
      const planName = pick(planNames)
      return {
        run: state => openAndSubmit(state, name, planName, 'changes plan'),
        description: `${name} changes to “${planName}”`,
      }
    },
    weight: 4,
  },
  {
    kind: 'opens a checkout',
    createStep: (name, pick) => {
      // Empty for the last viewed plan, which members open most often.
      const chosen = pick(['', ...planNames, '', '', '', ''])
      return {
        run: state => {
          const payer = state.getPayer(name)
          const checkout = openCheckout(state, name, chosen || payer.lastPlanName)
          // Replaces the previous checkout even if the app offers none now, so that the next
          // submission does nothing instead of using an older one.
          payer.checkout = checkout
          if (checkout) payer.recordShownTerms(checkout)
        },
        description: `${name} opens the checkout of ${chosen ? `“${chosen}”` : 'the last viewed plan'} and leaves it open`,
      }
    },
    weight: 6,
  },
  {
    kind: 'submits an open checkout',
    // Nothing here closes the checkout afterwards, so a later step can submit the same one again,
    // like a second tap or another phone.
    createStep: name => ({
      run: state => submitCheckout(state, name, state.getPayer(name).checkout),
      description: `${name} submits the open checkout`,
    }),
    weight: 6,
  },
  {
    kind: 'requests a plan',
    createStep: name => ({
      run: state => {
        // Looks for an active plan that needs approval. Without one, the step does nothing, as it
        // does for members who are exempt, pay no regular price or already have this plan.
        const plan = state.findPlan(one => one.active === true && one.requiresApproval === true)
        const {subscription, plan: currentPlan} = state.readMember(name)
        if (
          !plan ||
          !subscription ||
          subscription.paused ||
          !priceOf(currentPlan) ||
          currentPlan?.id === plan.id
        )
          return
        // The app only shows the initiation fee to members on trial.
        if (subscription.status === 'trialing')
          state.getPayer(name).shownFees[plan.id] ??= feeOf(plan)
        // The request is a plain database entry. The leader's approval reads the plan's id from
        // the same path later.
        state.write({[planRequestPath(state.groupId, name)]: plan.id})
      },
      description: `${name} requests the plan that needs approval`,
    }),
    weight: 3,
  },
  {
    kind: 'saves a card',
    createStep: (name, pick) => {
      const card = pick(cardNames)
      return {
        run: async state => {
          // Two stages as with Stripe: the back end creates the setup intent, then the phone
          // confirms it with the card.
          const {result} = await state.callAs<{setupIntentClientSecret: string}>(
            name,
            'stripe-createSetupIntent',
          )
          if (!result) return
          const intent = state.confirm(result.setupIntentClientSecret, state.createCard(card))
          // Any authentication succeeds here. Declined requests are left to the action for 3-D
          // Secure.
          authenticateIntent(state.world.database, intent, true)
        },
        description: `${name} saves ${card}`,
      }
    },
    weight: 4,
  },
  {
    kind: 'completes 3-D Secure',
    createStep: (name, pick) => {
      // Three of four requests are confirmed, so that most payments get through and refusals still
      // occur.
      const answer = pick(['yes', 'yes', 'yes', 'no'])
      return {
        run: state => {
          // Takes the first charge that waits for the member. If none does, the step has no
          // effect.
          const pending = state.listCharges(name).find(({status}) => status === 'requires_action')
          if (pending) authenticateIntent(state.world.database, pending, answer === 'yes')
        },
        description: `${name} ${answer === 'yes' ? 'confirms' : 'declines'} the pending 3-D Secure request`,
      }
    },
    weight: 4,
  },
  {
    kind: 'pays a debt',
    createStep: (name, pick) => {
      // The saved card has extra entries, so it is chosen more often than any other card.
      const card = pick(['the saved card', 'the saved card', ...cardNames] as const)
      return {
        run: state => {
          const [debt] = state.listDebts(name)
          // Without a debt, the id to look for is undefined and matches no charge, so the step
          // ends below.
          const charge = state.listCharges(name).find(({id}) => id === debt?.paymentIntentId)
          // The payment sheet confirms the charge with the provider, without a call to the back end.
          if (!charge) return
          // Another card is created just for this payment, while the saved one is looked up by its
          // id.
          const paymentMethodId =
            card === 'the saved card' ? state.getSavedCardId(name) : state.createCard(card)
          confirmIntent(state.world.database, charge, {paymentMethodId})
        },
        description: `${name} pays a debt in “My Payments” with ${card}`,
      }
    },
    weight: 5,
  },
  {
    kind: 'cancels',
    createStep: name => ({
      run: async state => {
        // Nothing is cancelled for free or exempt members, nor while a plan change is scheduled:
        // that has to be cancelled first, by an action of its own.
        const {subscription, plan} = state.readMember(name)
        if (
          !subscription ||
          !priceOf(plan) ||
          subscription.paused ||
          subscription.nextPeriodPriceId
        )
          return
        await state.callAs(name, 'stripe-cancelSubscription', {subscriptionId: subscription.id})
      },
      description: `${name} cancels the membership`,
    }),
    weight: 2,
  },
  {
    kind: 'restores',
    createStep: name => ({
      run: async state => {
        const {subscription} = state.readMember(name)
        // Only a cancellation that hasn't taken effect yet can be taken back.
        if (!subscription?.cancelAtPeriodEnd || subscription.paused) return
        await state.callAs(name, 'stripe-restoreSubscription', {subscriptionId: subscription.id})
      },
      description: `${name} restores the membership`,
    }),
    weight: 2,
  },
  {
    kind: 'cancels a plan change',
    createStep: name => ({
      run: async state => {
        const {subscription} = state.readMember(name)
        // A next price on the subscription shows that a change is scheduled. Without it, there is
        // nothing to cancel.
        if (!subscription?.nextPeriodPriceId) return
        await state.callAs(name, 'stripe-cancelSubscriptionSchedule', {
          subscriptionId: subscription.id,
        })
      },
      description: `${name} cancels the scheduled plan change`,
    }),
    weight: 2,
  },
  {
    kind: 'joins',
    createStep: name => ({
      // Not checked for whether the name is a member already, so the back end also gets repeated
      // joins.
      run: state => state.callAs(name, 'members-joinCommunity'),
      description: `${name} joins`,
    }),
    weight: 2,
  },
  {
    kind: 'leaves',
    createStep: name => ({
      run: state => state.callAs(name, 'api-remove', {type: 'communityMember'}),
      description: `${name} leaves`,
    }),
    weight: 2,
  },
]

/** Actions of the leader that affect a member. */
const memberManagementActions: Action[] = [
  {
    isLeaders: true,
    kind: 'assigns a plan',
    createStep: name => ({
      run: state => {
        // Reads what the member's request wrote. Without a request, the step makes no call.
        const planId = state.read<string>(planRequestPath(state.groupId, name))
        const data = {memberId: name, membershipTierId: planId}
        return planId && state.callAsLeader('stripe-setMembershipTier', data)
      },
      description: `${leader} approves ${name}’s plan request`,
    }),
    weight: 3,
  },
  {
    isLeaders: true,
    kind: 'assigns a plan',
    createStep: (name, pick) => {
      const planName = pick(planNames)
      return {
        run: state => {
          const plan = state.findOfferedPlan(planName)
          // Unlike an approval, this needs no request, but the name has to be a member.
          if (!plan || !state.readMember(name).isMember) return
          // Assigns by a direct write to the database instead of a call.
          state.write({
            [`${subscriptionsPath}/membershipPlanAssignments/${state.groupId}/${name}`]: plan.id,
          })
        },
        description: `${leader} assigns “${planName}” to ${name}`,
      }
    },
    weight: 4,
  },
  {
    isLeaders: true,
    kind: 'changes a role',
    createStep: (name, pick) => {
      const role = pick(['friends', 'friends', 'helpers', 'helpers', 'admins'] as const)
      const isGiven = pick([true, false])
      return {
        run: async state => {
          // Skips changes without effect, so the override below is only set by a real change.
          if (state.holdsRole(name, role) === isGiven) return
          const field = isGiven ? 'addedRoleIds' : 'removedRoleIds'
          const change = {[field]: [state.roleIds[role]], memberUserId: name}
          const {error} = await state.callAsLeader('api-update', {
            ...change,
            type: 'communityMember',
          })
          // Remembers the leader's latest decision on this role, because plans can include it too.
          // A failed call decides nothing.
          if (!error && role === 'helpers') state.getPayer(name).helpersOverride = isGiven
        },
        description: `${leader} ${isGiven ? 'gives' : 'removes'} the role “${role}” ${isGiven ? 'to' : 'from'} ${name}`,
      }
    },
    weight: 7,
  },
  {
    isLeaders: true,
    kind: 'changes a trial',
    createStep: (name, pick) => {
      // With −1, the trial ended a day ago, which ends a running trial at once.
      const days = pick([-1, 3, 20, 60])
      return {
        run: state => {
          if (!state.readMember(name).isMember) return
          const freeTrialEnd = clock.time + days * DAY
          const path = `${subscriptionsPath}/freeTrialOverrides/${state.groupId}/${name}`
          state.write({[path]: {freeTrialEnd, freeTrialNumDays: 0}})
          const payer = state.getPayer(name)
          // The end of free access never moves back. Example: a trial set to 3 days gives 17 days
          // from now. Setting it to −1 right after gives 13, so the 17 stay.
          payer.freeAccessUntil = Math.max(payer.freeAccessUntil, freeTrialEnd + 14 * DAY)
        },
        description: `${leader} sets the end of ${name}’s free trial to ${days} days from now`,
      }
    },
    weight: 5,
  },
  {
    isLeaders: true,
    kind: 'removes',
    createStep: name => ({
      run: state => state.callAsLeader('api-remove', {memberUserId: name, type: 'communityMember'}),
      description: `${leader} removes ${name}`,
    }),
    weight: 1,
  },
  {
    isLeaders: true,
    kind: 'bans',
    createStep: name => ({
      run: state => state.callAsLeader('members-banMember', {memberId: name}),
      description: `${leader} bans ${name}`,
    }),
    weight: 1,
  },
]

/**
 * Settings can be saved again in the middle of a run, with another trial length, type or set of
 * exempt roles.
 */
const launch = (pick: PickItem): ActionStep => {
  const membershipType = pick(['required', 'required', 'required', 'supporting'])
  const freeTrialNumDays = pick([0, 7, 30])
  const exempt = pick([
    ['admins', 'friends'],
    ['admins', 'friends'],
    ['admins', 'friends', 'helpers'],
  ])
  return {
    run: state => {
      // Role ids belong to the opened state, so names are chosen beforehand and translated only
      // now.
      const exemptRoleIds = exempt.map(role => state.roleIds[role])
      const updates = {active: true, exemptRoleIds, freeTrialNumDays, membershipType}
      return state.callAsLeader('stripe-updatePaidMembershipSettings', {updates})
    },
    description: `${leader} saves the membership settings: ${membershipType}, ${freeTrialNumDays} free days, exempt: ${exempt.join(', ')}`,
  }
}

/** Changes of settings and plans, and passing time. */
const groupChanges: Action[] = [
  {isLeaders: true, kind: 'launches', createStep: (_, pick) => launch(pick), weight: 1},
  {
    isLeaders: true,
    kind: 'changes a fee',
    createStep: (_, pick) => {
      const [planName, dollars] = [pick(planNames), pick([0, 7])]
      return {
        run: state => {
          // Descriptions and choices are in dollars, the back end takes cents: 7 becomes 700.
          const updates = {initiationFeeInCents: dollars * 100}
          // Undefined if the plan has been deleted, and then no change is sent.
          const planId = state.findOfferedPlan(planName)?.id
          const change = {planId, type: 'membershipPlan', updates}
          return planId && state.changePlans('api-update', change)
        },
        description: `${leader} sets the initiation fee of “${planName}” to $${dollars}`,
      }
    },
    weight: 1,
  },
  {
    isLeaders: true,
    kind: 'repeats a plan creation',
    createStep: (_, pick) => {
      const [planName, dollars] = [pick(planNames), pick([9, 25])]
      return {
        run: state => {
          const plan = state.findOfferedPlan(planName)
          // `createPlan` takes the fee in dollars, so the cents are converted back: 700 becomes 7.
          const fee = feeOf(plan) / 100
          // Taken from the existing plan like the fee and the interval, so that only the price can
          // differ between the two creations.
          const isForHelpers = plan?.roleIds?.[state.roleIds.helpers ?? ''] === true
          return (
            plan && state.createPlan(planName, {dollars, fee, isForHelpers, months: monthsOf(plan)})
          )
        },
        description: `${leader} repeats the creation of “${planName}” with a price of $${dollars}`,
      }
    },
    weight: 2,
  },
  {
    isLeaders: true,
    kind: 'changes a plan’s role',
    createStep: (_, pick) => {
      const [planName, isIncluded] = [pick(planNames), pick([true, false])]
      return {
        run: async state => {
          const planId = state.findOfferedPlan(planName)?.id
          if (!planId) return
          // An empty list removes the role from the plan again.
          const updates = {roleIds: isIncluded ? [state.roleIds.helpers] : []}
          await state.callAsLeader('api-update', {planId, type: 'membershipPlan', updates})
          // Has to follow the call, so that what is recorded is the plan after the change.
          state.recordPlanRoleChange(planId)
        },
        description: `“${planName}” now includes ${isIncluded ? 'the role “helpers”' : 'no role'}`,
      }
    },
    weight: 1,
  },
  {
    isLeaders: true,
    kind: 'deletes a plan',
    createStep: (_, pick) => {
      const planName = pick(planNames)
      return {
        run: state => {
          // Existing subscriptions aren't looked at, so plans that members still have can be
          // deleted too.
          const tierId = state.findOfferedPlan(planName)?.id
          return tierId && state.callAsLeader('stripe-deleteMembershipTier', {tierId})
        },
        description: `${leader} deletes “${planName}”`,
      }
    },
    weight: 1,
  },
  {
    isLeaders: true,
    kind: 'loses responses',
    createStep: () => ({
      // No action here resets this, so it holds for the rest of the run.
      run: state => (state.losesResponses = true),
      description: 'from now on, every response is lost and the call is repeated',
    }),
    weight: 1,
  },
  {
    isLeaders: true,
    kind: 'is refunded',
    createStep: (name, pick) => {
      // 300 cents make a partial refund, while Infinity stands for the full amount of a payment,
      // whatever it is.
      const cents = pick([300, Infinity])
      return {
        run: state => state.refund(name, cents),
        description: `Stripe’s dashboard refunds ${name} ${cents === Infinity ? 'a payment' : `$${cents / 100}`}`,
      }
    },
    weight: 2,
  },
  {
    isLeaders: true,
    kind: 'repeats webhooks',
    createStep: () => ({
      // Webhooks can arrive more than once, so handling one again must not change the outcome.
      run: state => state.repeatWebhooks(),
      description: 'Stripe repeats its webhooks',
    }),
    weight: 4,
  },
  {
    kind: '',
    createStep: (_, pick) => {
      // Ranges from a day to more than a year, so that trials, monthly periods and yearly ones can
      // end within a step. This has by far the largest weight, since most charges only fall due
      // with time.
      const days = pick([1, 6, 10, 15, 20, 31, 31, 62, 100, 430])
      return {run: state => state.passTime(days), description: `${days} days pass`}
    },
    weight: 24,
  },
]

/**
 * Picks depend on the position in the list, so moving, adding or reweighting an action can change
 * the steps of a known seed.
 */
export const membershipActions = [...memberActions, ...memberManagementActions, ...groupChanges]
