import {readPlanTerms} from '../../../components/src/model/payments/planTerms.ts'
import {DAY} from '../durations.ts'
import {planRequestPath, subscriptionsPath} from '../payments/memberships.ts'
import type {Plan, Subscription} from '../payments/paymentRecords.ts'
import {monthsOf} from '../payments/periods.ts'
import {authenticateIntent, confirmIntent} from '../payments/provider/provider.ts'
import {clock} from './histories.ts'
import type {Pick, Step} from './histories.ts'
import {feeOf, leader, planNames, priceOf} from './MembershipScene.ts'
import type {MembershipScene, Sheet} from './MembershipScene.ts'
import {cardNames} from './SimulatedWorld.ts'

type Made = Omit<Step<MembershipScene>, 'kind'>
export type Action = {
  /** by the leader, else by the member */
  isLeaders?: true
  kind: string
  make: (name: string, pick: Pick) => Made
  often: number
}

/** What is left of the period, paid by the one plan in place of the other. */
function findDifference(plan: Plan, held: Plan, live: Subscription) {
  const {currentPeriodEndTimestamp: end, currentPeriodStartTimestamp: start} = live
  const left = Math.max(0, Math.min(1, (end - clock.time) / (end - start)))
  const isSameRhythm = monthsOf(held) === monthsOf(plan)
  return Math.round((isSameRhythm ? priceOf(plan) * left : priceOf(plan)) - priceOf(held) * left)
}

/** The sheet that sells plans, with the one that they chose in it; nothing where the app offers none. */
function openSheet(scene: MembershipScene, name: string, planName: string): Sheet | undefined {
  const offer = scene.findOffer(planName)
  const plan = offer && (scene.shownPlans[offer.id] ?? offer)
  // Once the back end has refused, they see the plan as it is.
  scene.shownPlans = {}
  if (!plan) return undefined
  const {live, plan: held} = scene.look(name)
  const [fee, price] = [feeOf(plan), priceOf(plan)]
  const freeUntil = scene.readFreeDays(name)
  const billingStartsAt = freeUntil > clock.time ? freeUntil : 0
  const first = {billingStartsAt, cents: fee + price}
  const sheet = {live, plan}
  if (!live) return {...sheet, ...first, kind: 'buys'}
  // The app offers a change neither of what was paid for good nor while a role spares its holder.
  if (live.paused || !held || (!priceOf(held) && feeOf(held)) || held.id === plan.id) {
    return undefined
  }
  if (!priceOf(held) && fee + price > 0) return {...sheet, ...first, kind: 'changes plan'}
  const isUpgrade = held.price?.interval === plan.price?.interval && price > priceOf(held)
  const billing = isUpgrade
    ? {billingStartsAt: 0, cents: findDifference(plan, held, live), upgradedPlan: held}
    : {billingStartsAt: live.currentPeriodEndTimestamp, cents: price}
  return {...sheet, ...billing, kind: 'changes plan'}
}

/** They look at it while they press: what it says then is what they have read last. */
async function pressIn(scene: MembershipScene, name: string, sheet: Sheet | undefined) {
  if (!sheet) return
  const {billingStartsAt, kind, live, plan, upgradedPlan} = sheet
  const payer = scene.payer(name)
  // Of an upgrade the page shows no sum, but both plans: their difference is that of the moment.
  const cents = live && upgradedPlan ? findDifference(plan, upgradedPlan, live) : sheet.cents
  payer.note({...sheet, cents})
  scene.act = {by: name, kind}
  const read = {...readPlanTerms(plan), billingStartsAt}
  /** A refusal brings the page up to date. */
  const readAgain = () => {
    const present = openSheet(scene, name, plan.name ?? '')
    if (present) payer.note(present)
  }
  if (!live) {
    const purchase = {...read, priceId: plan.id, source: 'user'}
    const heldId = scene.look(name).live?.id
    const {answer, refused} = await scene.ask<{status: string}>(
      name,
      'stripe-createSubscription',
      purchase,
    )
    if (refused) readAgain()
    // Who has bought it already, on another phone, is asked for nothing new.
    const isNew = scene.look(name).live?.id !== heldId
    if (answer?.status === 'trialing' && isNew) payer.fees = {[plan.id]: feeOf(plan)}
    return
  }
  // What a leader has settled already is no choice of theirs, and costs no fee.
  const isSettled = scene.look(name).live?.nextPeriodPriceId === plan.id
  const {refused} = await scene.ask(name, 'stripe-changeSubscriptionPrice', {
    ...read,
    currentPeriodEndTimestamp: live.currentPeriodEndTimestamp,
    currentPriceId: live.priceId,
    subscriptionId: live.id,
    tierId: plan.id,
  })
  if (refused) readAgain()
  else if (!isSettled && scene.look(name).live?.status === 'trialing') {
    payer.fees[plan.id] = feeOf(plan)
  }
}

const pressWhere = async (scene: MembershipScene, name: string, planName: string, kind: string) => {
  const sheet = openSheet(scene, name, planName)
  if (sheet?.kind === kind) await pressIn(scene, name, sheet)
}

/** What members do. */
const ofMembers: Action[] = [
  {
    kind: 'buys',
    make: (name, pick) => {
      const planName = pick(planNames)
      return {
        run: scene => pressWhere(scene, name, planName, 'buys'),
        words: `${name} buys “${planName}”`,
      }
    },
    often: 6,
  },
  {
    kind: 'changes plan',
    make: (name, pick) => {
      const planName = pick(planNames)
      return {
        run: scene => pressWhere(scene, name, planName, 'changes plan'),
        words: `${name} changes to “${planName}”`,
      }
    },
    often: 4,
  },
  {
    kind: 'reads',
    make: (name, pick) => {
      // Mostly they come back to the one that they had in mind.
      const chosen = pick(['', ...planNames, '', '', '', ''])
      return {
        run: scene => {
          const payer = scene.payer(name)
          const sheet = openSheet(scene, name, chosen || payer.lastPlan)
          payer.sheet = sheet
          if (sheet) payer.note(sheet)
        },
        words: `${name} reads what ${chosen ? `“${chosen}”` : 'the same plan'} costs, and leaves the page open`,
      }
    },
    often: 6,
  },
  {
    kind: 'presses later',
    make: name => ({
      run: scene => pressIn(scene, name, scene.payer(name).sheet),
      words: `${name} presses the button of the page that was left open`,
    }),
    often: 6,
  },
  {
    kind: 'asks for a plan',
    make: name => ({
      run: scene => {
        const plan = scene.findPlan(one => one.active === true && one.requiresApproval === true)
        const {live, plan: held} = scene.look(name)
        if (!plan || !live || live.paused || !priceOf(held) || held?.id === plan.id) return
        // Who pays already reads of no fee.
        if (live.status === 'trialing') scene.payer(name).fees[plan.id] ??= feeOf(plan)
        scene.write({[planRequestPath(scene.groupId, name)]: plan.id})
      },
      words: `${name} asks for the plan that takes an approval`,
    }),
    often: 3,
  },
  {
    kind: 'saves a card',
    make: (name, pick) => {
      const card = pick(cardNames)
      return {
        run: async scene => {
          const {answer} = await scene.ask<{setupIntentClientSecret: string}>(
            name,
            'stripe-createSetupIntent',
          )
          if (!answer) return
          const intent = scene.confirm(answer.setupIntentClientSecret, scene.newCard(card))
          authenticateIntent(scene.world.database, intent, true)
        },
        words: `${name} saves ${card}`,
      }
    },
    often: 4,
  },
  {
    kind: 'answers the bank',
    make: (name, pick) => {
      const answer = pick(['yes', 'yes', 'yes', 'no'])
      return {
        run: scene => {
          const asked = scene.chargesOf(name).find(({status}) => status === 'requires_action')
          if (asked) authenticateIntent(scene.world.database, asked, answer === 'yes')
        },
        words: `${name} says ${answer} to the bank’s open question`,
      }
    },
    often: 4,
  },
  {
    kind: 'pays a debt',
    make: name => ({
      run: scene => {
        const [debt] = scene.debtsOf(name)
        const charge = scene.chargesOf(name).find(({id}) => id === debt?.paymentIntentId)
        const paymentMethodId = scene.savedCardId(name)
        // The payment sheet talks to the provider alone.
        if (!charge) return
        const {amount = 0, purpose} = charge
        scene.payer(name).read[String(purpose?.planId)] = {billingStartsAt: 0, cents: amount}
        confirmIntent(scene.world.database, charge, {paymentMethodId})
      },
      words: `${name} presses “Pay” in My Payments`,
    }),
    often: 5,
  },
  {
    kind: 'cancels',
    make: name => ({
      run: async scene => {
        const {live, plan} = scene.look(name)
        if (!live || !priceOf(plan) || live.paused || live.nextPeriodPriceId) return
        await scene.ask(name, 'stripe-cancelSubscription', {subscriptionId: live.id})
      },
      words: `${name} cancels the membership`,
    }),
    often: 2,
  },
  {
    kind: 'restores',
    make: name => ({
      run: async scene => {
        const {live} = scene.look(name)
        if (!live?.cancelAtPeriodEnd || live.paused) return
        await scene.ask(name, 'stripe-restoreSubscription', {subscriptionId: live.id})
      },
      words: `${name} restores the membership`,
    }),
    often: 2,
  },
  {
    kind: 'stays on the plan',
    make: name => ({
      run: async scene => {
        const {live} = scene.look(name)
        if (!live?.nextPeriodPriceId) return
        await scene.ask(name, 'stripe-cancelSubscriptionSchedule', {subscriptionId: live.id})
      },
      words: `${name} cancels the upcoming change of plan`,
    }),
    often: 2,
  },
  {
    kind: 'joins',
    make: name => ({
      run: scene => scene.ask(name, 'members-joinCommunity'),
      words: `${name} joins`,
    }),
    often: 2,
  },
  {
    kind: 'leaves',
    make: name => ({
      run: scene => scene.ask(name, 'api-remove', {type: 'communityMember'}),
      words: `${name} leaves`,
    }),
    often: 2,
  },
]

/** What a leader does with a member. */
const toMembers: Action[] = [
  {
    isLeaders: true,
    kind: 'assigns a plan',
    make: name => ({
      run: scene => {
        const planId = scene.read<string>(planRequestPath(scene.groupId, name))
        const data = {memberId: name, membershipTierId: planId}
        return planId && scene.lead('stripe-setMembershipTier', data)
      },
      words: `${leader} approves ${name}’s request`,
    }),
    often: 3,
  },
  {
    isLeaders: true,
    kind: 'assigns a plan',
    make: (name, pick) => {
      const planName = pick(planNames)
      return {
        run: scene => {
          const plan = scene.findOffer(planName)
          if (!plan) return undefined
          const data = {memberId: name, membershipTierId: plan.id}
          return scene.lead('stripe-setMembershipTier', data)
        },
        words: `${leader} puts ${name} on “${planName}”`,
      }
    },
    often: 4,
  },
  {
    isLeaders: true,
    kind: 'changes a role',
    make: (name, pick) => {
      const role = pick(['friends', 'friends', 'helpers', 'helpers', 'admins'] as const)
      const isGiven = pick([true, false])
      return {
        run: async scene => {
          if (scene.holdsRole(name, role) === isGiven) return
          const field = isGiven ? 'addedRoleIds' : 'removedRoleIds'
          const change = {[field]: [scene.roleIds[role]], memberUserId: name}
          const {refused} = await scene.lead('api-update', {...change, type: 'communityMember'})
          if (!refused && role === 'helpers') scene.payer(name).saidOfHelpers = isGiven
        },
        words: `${leader} ${isGiven ? 'gives' : 'takes from'} ${name} the role “${role}”`,
      }
    },
    often: 7,
  },
  {
    isLeaders: true,
    kind: 'changes a trial',
    make: (name, pick) => {
      const days = pick([-1, 3, 20, 60])
      return {
        run: scene => {
          if (!scene.look(name).isMember) return
          const freeTrialEnd = clock.time + days * DAY
          const path = `${subscriptionsPath}/freeTrialOverrides/${scene.groupId}/${name}`
          scene.write({[path]: {freeTrialEnd, freeTrialNumDays: 0}})
          const payer = scene.payer(name)
          payer.freeUntil = Math.max(payer.freeUntil, freeTrialEnd + 14 * DAY)
        },
        words: `${leader} lets ${name}’s free trial end in ${days} days`,
      }
    },
    often: 5,
  },
  {
    isLeaders: true,
    kind: 'removes',
    make: name => ({
      run: scene => scene.lead('api-remove', {memberUserId: name, type: 'communityMember'}),
      words: `${leader} removes ${name}`,
    }),
    often: 1,
  },
  {
    isLeaders: true,
    kind: 'bans',
    make: name => ({
      run: scene => scene.lead('members-banMember', {memberId: name}),
      words: `${leader} bans ${name}`,
    }),
    often: 1,
  },
]

const launch = (pick: Pick): Made => {
  const membershipType = pick(['required', 'required', 'required', 'supporting'])
  const freeTrialNumDays = pick([0, 7, 30])
  const exempt = pick([
    ['admins', 'friends'],
    ['admins', 'friends'],
    ['admins', 'friends', 'helpers'],
  ])
  return {
    run: scene => {
      const exemptRoleIds = exempt.map(role => scene.roleIds[role])
      const updates = {active: true, exemptRoleIds, freeTrialNumDays, membershipType}
      return scene.lead('stripe-updatePaidMembershipSettings', {updates})
    },
    words: `${leader} saves: ${membershipType}, ${freeTrialNumDays} days free, exempt ${exempt.join(', ')}`,
  }
}

/** What happens to the plans, and by itself. */
const ofGroup: Action[] = [
  {isLeaders: true, kind: 'launches', make: (_, pick) => launch(pick), often: 1},
  {
    isLeaders: true,
    kind: 'changes a fee',
    make: (_, pick) => {
      const [planName, dollars] = [pick(planNames), pick([0, 7])]
      return {
        run: scene => {
          const updates = {initiationFeeInCents: dollars * 100}
          const planId = scene.findOffer(planName)?.id
          const change = {planId, type: 'membershipPlan', updates}
          return planId && scene.changeWhileRead('api-update', change)
        },
        words: `${leader} sets the initiation fee of “${planName}” to $${dollars}`,
      }
    },
    often: 1,
  },
  {
    isLeaders: true,
    kind: 'makes a plan again',
    make: (_, pick) => {
      const [planName, dollars] = [pick(planNames), pick([9, 25])]
      return {
        run: scene => {
          const plan = scene.findOffer(planName)
          const fee = feeOf(plan) / 100
          const isForHelpers = plan?.roleIds?.[scene.roleIds.helpers ?? ''] === true
          return (
            plan && scene.offerPlan(planName, {dollars, fee, isForHelpers, months: monthsOf(plan)})
          )
        },
        words: `${leader}, who lost the answer, makes “${planName}” again for $${dollars}`,
      }
    },
    often: 2,
  },
  {
    isLeaders: true,
    kind: 'changes a plan’s role',
    make: (_, pick) => {
      const [planName, isBrought] = [pick(planNames), pick([true, false])]
      return {
        run: async scene => {
          const planId = scene.findOffer(planName)?.id
          if (!planId) return
          const updates = {roleIds: isBrought ? [scene.roleIds.helpers] : []}
          await scene.lead('api-update', {planId, type: 'membershipPlan', updates})
          scene.noteNewRoles(planId)
        },
        words: `${leader} lets “${planName}” bring ${isBrought ? 'the role “helpers”' : 'no role'}`,
      }
    },
    often: 1,
  },
  {
    isLeaders: true,
    kind: 'deletes a plan',
    make: (_, pick) => {
      const planName = pick(planNames)
      return {
        run: scene => {
          const tierId = scene.findOffer(planName)?.id
          return tierId && scene.lead('stripe-deleteMembershipTier', {tierId})
        },
        words: `${leader} deletes “${planName}”`,
      }
    },
    often: 1,
  },
  {
    isLeaders: true,
    kind: 'loses answers',
    make: () => ({
      run: scene => (scene.losesAnswers = true),
      words: 'from now on each answer gets lost, and is asked for again',
    }),
    often: 1,
  },
  {
    kind: '',
    make: (_, pick) => {
      const days = pick([1, 6, 10, 15, 20, 31, 31, 62, 100, 430])
      return {run: scene => scene.pass(days), words: `${days} days pass`}
    },
    often: 24,
  },
]

export const membershipActions = [...ofMembers, ...toMembers, ...ofGroup]
