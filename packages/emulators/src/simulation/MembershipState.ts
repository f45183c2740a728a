import {DAY} from '../durations.ts'
import {isLive, membershipStatusPath, subscriptionsPath} from '../payments/memberships.ts'
import {readPaymentSettings} from '../payments/paymentRecords.ts'
import type {MembershipStatus, Plan, Subscription} from '../payments/paymentRecords.ts'
import {addDays} from '../payments/periods.ts'
import {findIntents} from '../payments/provider/provider.ts'
import {processDueMemberships} from '../payments/processMemberships.ts'
import {isAdmitted} from '../records/admission.ts'
import {clock} from './findViolations.ts'
import {SimulatedWorld} from './SimulatedWorld.ts'

export const leader = 'Lena'
export const memberNames = ['Mia', 'Ned']

/** Some plans include the role “helpers”. Admins and friends never pay, and sometimes helpers don't. */
const roleNames = ['admins', 'friends', 'helpers']

type PlanTemplate = {
  dollars: number
  fee?: number
  isForHelpers?: boolean
  months: number
  requiresApproval?: boolean
}
const planTemplates: Readonly<Record<string, PlanTemplate>> = {
  'Monthly $10': {dollars: 10, months: 1},
  'Monthly $14, fee $6, on request': {dollars: 14, fee: 6, months: 1, requiresApproval: true},
  'Monthly $18, helpers': {dollars: 18, isForHelpers: true, months: 1},
  'Quarterly $30, fee $5': {dollars: 30, fee: 5, months: 3},
  'Yearly $100, helpers': {dollars: 100, isForHelpers: true, months: 12},
  'Yearly $150': {dollars: 150, months: 12},
}
const requestIds = Object.fromEntries(
  Object.keys(planTemplates).map((label, index) => [label, `p${index}`]),
)
const oneTimePlanName = 'Once $40'
export const planNames = [...Object.keys(planTemplates), oneTimePlanName]

export const priceOf = (plan?: Plan) => plan?.price?.amountInCents ?? 0
export const feeOf = (plan?: Plan) => plan?.firstIntervalAdjustment?.amountInCents ?? 0

type ShownTerms = {
  /** "Billing does not start until"; 0 for today */
  billingStartsAt: number
  /** the first charge on that day */
  cents: number
}

/** An open checkout screen. Its data can be outdated. */
export type PlanCheckout = ShownTerms & {
  kind: 'buys' | 'changes plan'
  subscription: Subscription | null
  plan: Plan
  /** the current plan, for upgrades, whose price difference is charged immediately */
  upgradedPlan?: Plan
}

/** What a member has been shown, and what they are entitled to. */
class PayerExpectations {
  /** by plan: the initiation fees shown when the member chose plans during a trial */
  shownFees: Record<string, number> = {}
  /** the latest time until which the member can have access without paying */
  freeAccessUntil = 0
  /** the last shown terms by plan */
  readonly shownTerms: Record<string, ShownTerms> = {}
  /** the last viewed plan */
  lastPlanName = ''
  /** the paid period and its price */
  paid = {from: 0, until: 0, value: 0}
  /** Whether a leader gave or removed the role “helpers”; undefined if only the plan decides. */
  helpersOverride?: boolean | 'either'
  /** a checkout left open on another phone */
  checkout?: PlanCheckout
  /** the subscription's id and the first paid day, which determines the renewal day */
  renewalStart = {id: '', time: 0}

  recordShownTerms(checkout: PlanCheckout) {
    this.lastPlanName = checkout.plan.name ?? ''
    this.shownTerms[checkout.plan.id] = checkout
  }
}

export type MemberState = ReturnType<MembershipState['readMember']>

/** A back end with a group whose members pay, and what they have been shown. */
export abstract class MembershipState extends SimulatedWorld {
  /** the user and the kind of the current step; empty while time passes */
  currentAction = {by: '', kind: ''}
  groupId = ''
  readonly roleIds: Record<string, string> = {}
  /** the plans before a leader's last change, which an open checkout still shows */
  outdatedPlans: Readonly<Record<string, Plan>> = {}
  private changes = 0
  private readonly payers = new Map(memberNames.map(name => [name, new PayerExpectations()]))

  constructor() {
    // At the end of a month, so that months of different length follow.
    super(Date.UTC(2030, 0, 30, 10))
    this.world.database.onChange(() => (this.changes += 1))
  }

  abstract checkInvariants(): void

  async open() {
    for (const name of [leader, ...memberNames]) this.addUser(name)
    const {result} = await this.call<{communityId: string}>(leader, 'community-createCommunity', {
      name: 'Walkers',
    })
    this.groupId = result?.communityId ?? ''
    await this.callAsLeader('community-updateCommunityProfile', {
      communityProfile: {presentmentCurrency: 'usd'},
    })
    this.write({
      'stripe/accounts/acct': {id: 'acct', testMode: true},
      [`stripe/communityToAccountMap/${this.groupId}`]: 'acct',
    })
    const [adminRoleId = ''] = Object.keys(this.read(`communityRoles/${this.groupId}`) ?? {})
    this.roleIds.admins = adminRoleId
    for (const name of ['friends', 'helpers']) {
      const created = await this.callAsLeader<string>('api-create', {
        name,
        type: 'role',
        userIds: [],
      })
      this.roleIds[name] = created.result ?? ''
    }
    for (const [label, offer] of Object.entries(planTemplates)) await this.createPlan(label, offer)
    const [first] = Object.values(this.settings.membershipPlans ?? {})
    // Such one-time plans can no longer be created, but existing groups have them.
    const once = {
      ...first,
      firstIntervalAdjustment: {amountInCents: 4000},
      id: 'once',
      name: oneTimePlanName,
      price: {...first?.price, amountInCents: 0},
      primary: false,
    }
    this.write({[`${subscriptionsPath}/groupSettings/${this.groupId}/membershipPlans/once`]: once})
  }

  /** Uses the same request id for each plan, as the app does when it repeats a request. */
  createPlan(
    label: string,
    {dollars, fee = 0, isForHelpers, months, requiresApproval = false}: PlanTemplate,
  ) {
    const isYearly = months === 12
    const plan = {
      amountInCents: dollars * 100,
      currency: 'usd',
      initiationFeeInCents: fee * 100,
      interval: isYearly ? 'year' : 'month',
      intervalCount: isYearly ? 1 : months,
      label,
      requiresApproval,
      roleIds: isForHelpers ? [this.roleIds.helpers] : [],
      userVisible: true,
    }
    return this.changePlans('api-create', {
      plan,
      requestId: requestIds[label],
      type: 'membershipPlan',
    })
  }

  callAs<Result>(name: string, callable: string, data: object = {}) {
    return this.call<Result>(name, callable, {communityId: this.groupId, ...data})
  }
  callAsLeader<Result>(callable: string, data: object) {
    return this.callAs<Result>(leader, callable, data)
  }

  getPayer(name: string) {
    const payer = this.payers.get(name)
    if (!payer) throw new Error(`${name} isn’t a paying member`)
    return payer
  }
  get settings() {
    return readPaymentSettings(this.world.database, this.groupId)
  }
  findPlan(isWanted: (plan: Plan) => boolean) {
    return Object.values(this.settings.membershipPlans ?? {}).find(isWanted)
  }
  /** Finds a plan that can still be bought. */
  findOfferedPlan(name: string) {
    return this.findPlan(plan => plan.name === name && plan.active === true)
  }
  holdsRole(name: string, role: string) {
    return this.read(`communityRoleMembers/${this.groupId}/${this.roleIds[role]}/${name}`) === true
  }
  listDebts(name: string) {
    return this.list<{paymentIntentId?: string}>(`stripe/incompletePayments/${name}`)
  }
  listCharges(name: string) {
    return findIntents(this.world.database, ({purpose}) => purpose?.userId === name)
  }

  /** The end of the free trial that the checkout shows: set by a leader, running, or offered by the group. */
  readFreeUntil(name: string) {
    const user = `stripe/users/${name}/freeTrialOverrides/${this.groupId}`
    const override = this.read<number>(`${user}/freeTrialEnd`) ?? 0
    if (override > clock.time) return override
    const membershipStatus = this.read<MembershipStatus>(membershipStatusPath(this.groupId, name))
    if (membershipStatus) {
      return membershipStatus.status === 'trialing'
        ? (membershipStatus.currentPeriodEndTimestamp ?? 0)
        : 0
    }
    const member = `communityMembers/${this.groupId}/${name}`
    const joined = this.read<number>(`${member}/timestampFirstJoined`) ?? clock.time
    const profile = `communityProfiles/${this.groupId}`
    const launched = this.read<number>(`${profile}/membershipLaunchedAt`) ?? 0
    const days = this.read<number>(`${profile}/freeTrialNumDays`) ?? 0
    return days && addDays(Math.max(joined, launched), days)
  }

  readMember(name: string) {
    const stored = this.read<Subscription>(`${subscriptionsPath}/byGroup/${this.groupId}/${name}`)
    const membershipStatus = this.read<MembershipStatus>(membershipStatusPath(this.groupId, name))
    const subscription = isLive(stored) ? stored : null
    const isMember = this.read(`communityMembers/${this.groupId}/${name}`) !== null
    const plan = this.findPlan(({id}) => id === subscription?.priceId)
    const next = this.findPlan(
      ({id}) => id === (subscription?.nextPeriodPriceId || subscription?.priceId),
    )
    const exemptRoles = roleNames.filter(role => {
      const benefits = `communityRoles/${this.groupId}/${this.roleIds[role]}/benefits`
      return this.holdsRole(name, role) && this.read(`${benefits}/paidMembershipExempt`) === true
    })
    // The initiation fee remains due after a declined payment, even if the member was exempt in between.
    const fees =
      subscription?.status === 'trialing'
        ? this.getPayer(name).shownFees
        : subscription?.initiationFees
    const fee = fees?.[next?.id ?? ''] ?? 0
    const cents = priceOf(next) + Math.min(fee, feeOf(next))
    const isRenewed =
      isMember && subscription && !subscription.paused && !subscription.cancelAtPeriodEnd
    const isBilled = isRenewed && subscription.status !== 'past_due' && cents > 0
    return {
      /** "Next billing cycle", with the plan's price */
      bill: isBilled ? {at: subscription.currentPeriodEndTimestamp, cents} : null,
      hasAccess: isAdmitted(this.world.database, this.groupId, name),
      isExempt: exemptRoles.length > 0,
      /** whether a role that isn't included in the plan exempts the member */
      isExemptFromPlan: exemptRoles.some(role => !plan?.roleIds?.[this.roleIds[role] ?? '']),
      isMember,
      isRequired: this.settings.active === true && this.settings.membershipType === 'required',
      subscription,
      notification: JSON.stringify(
        this.read(`inbox/notifications/${name}/membership_${this.groupId}`),
      ),
      plan,
      /** set even if the subscription has ended */
      periodEnd: stored?.currentPeriodEndTimestamp ?? 0,
      trialEnd:
        membershipStatus?.status === 'trialing'
          ? (membershipStatus.currentPeriodEndTimestamp ?? 0)
          : 0,
    }
  }

  /** Changes plans as the leader. Members with an open checkout still see the former plans. */
  changePlans(callable: string, data: object) {
    this.outdatedPlans = this.settings.membershipPlans ?? {}
    return this.callAsLeader(callable, data)
  }

  /** After a plan's roles change, current subscribers can have either the former or the new roles. */
  recordPlanRoleChange(planId: string) {
    for (const name of memberNames) {
      if (this.readMember(name).plan?.id === planId) this.getPayer(name).helpersOverride = 'either'
    }
  }

  /** Advances the time day by day, and processes memberships on each day. */
  passTime(days: number) {
    if (days >= 1) this.outdatedPlans = {}
    for (let left = days; left > 0; left -= 1) {
      clock.time += Math.min(1, left) * DAY
      const {changes} = this
      processDueMemberships(this.world)
      if (changes !== this.changes || left <= 1) this.checkInvariants()
    }
  }
}
