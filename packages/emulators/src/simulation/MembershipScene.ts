import {DAY} from '../durations.ts'
import {isLive, membershipStatusPath, subscriptionsPath} from '../payments/memberships.ts'
import {readPaymentSettings} from '../payments/paymentRecords.ts'
import type {MembershipStatus, Plan, Subscription} from '../payments/paymentRecords.ts'
import {addDays} from '../payments/periods.ts'
import {findIntents} from '../payments/provider/provider.ts'
import {processDueMemberships} from '../payments/processMemberships.ts'
import {isAdmitted} from '../records/admission.ts'
import {clock} from './histories.ts'
import {SimulatedWorld} from './SimulatedWorld.ts'

export const leader = 'Lena'
export const memberNames = ['Mia', 'Ned']

/** Plans bring helpers, or don't; leaders and friends are exempt, and now and then helpers, too. */
export const roleNames = ['admins', 'friends', 'helpers'] as const
export type RoleName = (typeof roleNames)[number]

type Offer = {
  dollars: number
  fee?: number
  isForHelpers?: boolean
  months: number
  requiresApproval?: boolean
}
const offers: Readonly<Record<string, Offer>> = {
  'Monthly $10': {dollars: 10, months: 1},
  'Monthly $14, fee $6, on request': {dollars: 14, fee: 6, months: 1, requiresApproval: true},
  'Monthly $18, helpers': {dollars: 18, isForHelpers: true, months: 1},
  'Quarterly $30, fee $5': {dollars: 30, fee: 5, months: 3},
  'Yearly $100, helpers': {dollars: 100, isForHelpers: true, months: 12},
  'Yearly $150': {dollars: 150, months: 12},
}
const offerIds = Object.fromEntries(Object.keys(offers).map((label, index) => [label, `p${index}`]))
const onceOnly = 'Once $40'
export const planNames = [...Object.keys(offers), onceOnly]

export const priceOf = (plan?: Plan) => plan?.price?.amountInCents ?? 0
export const feeOf = (plan?: Plan) => plan?.firstIntervalAdjustment?.amountInCents ?? 0

type Reading = {
  /** "Billing does not start until"; 0 for today */
  billingStartsAt: number
  /** what is taken at once from that day on */
  cents: number
}

/** The page that sells a plan, as it was drawn; the back end may have moved on. */
export type Sheet = Reading & {
  kind: 'buys' | 'changes plan'
  live: Subscription | null
  plan: Plan
  /** the plan that is shown beside it, where the difference is paid at once */
  upgradedPlan?: Plan
}

/** What somebody was told, or given, so far. */
export class Payer {
  /** the initiation fees that they read when they chose plans during a trial */
  fees: Record<string, number> = {}
  /** until when they may be let in at most without having paid */
  freeUntil = 0
  /** what they read last of each plan */
  readonly read: Record<string, Reading> = {}
  /** the name of the plan that they looked at last */
  lastPlan = ''
  paid = {from: 0, until: 0, worth: 0}
  /** Whether a leader gave them the role of helpers, or took it; without a word it is the plan's matter. */
  saidOfHelpers?: boolean | 'either'
  /** left open on one of their phones */
  sheet?: Sheet
  /** the first day that they paid for with a membership, from which it is renewed */
  since = {id: '', time: 0}

  note(sheet: Sheet) {
    this.lastPlan = sheet.plan.name ?? ''
    this.read[sheet.plan.id] = sheet
  }
}

/** How somebody stands, as the app shows it. */
export type Look = ReturnType<MembershipScene['look']>

/** A group whose members pay, and what they know of it. */
export abstract class MembershipScene extends SimulatedWorld {
  /** Who acts in this step, and what they do; nobody where time passes. */
  act = {by: '', kind: ''}
  groupId = ''
  readonly roleIds: Record<string, string> = {}
  /** The plans as whoever is just reading them still sees them, though the leader has changed one. */
  shownPlans: Readonly<Record<string, Plan>> = {}
  private changes = 0
  private readonly payers = new Map(memberNames.map(name => [name, new Payer()]))

  constructor() {
    // Months of different length follow.
    super(Date.UTC(2030, 0, 30, 10))
    this.world.database.onChange(() => (this.changes += 1))
  }

  abstract watch(): void

  async open() {
    for (const name of [leader, ...memberNames]) this.addPerson(name)
    const {answer} = await this.call<{communityId: string}>(leader, 'community-createCommunity', {
      name: 'Walkers',
    })
    this.groupId = answer?.communityId ?? ''
    await this.lead('community-updateCommunityProfile', {
      communityProfile: {presentmentCurrency: 'usd'},
    })
    this.write({
      'stripe/accounts/acct': {id: 'acct', testMode: true},
      [`stripe/communityToAccountMap/${this.groupId}`]: 'acct',
    })
    const [adminRoleId = ''] = Object.keys(this.read(`communityRoles/${this.groupId}`) ?? {})
    this.roleIds.admins = adminRoleId
    for (const name of ['friends', 'helpers']) {
      const created = await this.lead<string>('api-create', {name, type: 'role', userIds: []})
      this.roleIds[name] = created.answer ?? ''
    }
    for (const [label, offer] of Object.entries(offers)) await this.offerPlan(label, offer)
    const [first] = Object.values(this.settings.membershipPlans ?? {})
    // The form makes no such plan any more; those that exist live on.
    const once = {
      ...first,
      firstIntervalAdjustment: {amountInCents: 4000},
      id: 'once',
      name: onceOnly,
      price: {...first?.price, amountInCents: 0},
      primary: false,
    }
    this.write({[`${subscriptionsPath}/groupSettings/${this.groupId}/membershipPlans/once`]: once})
  }

  /** Whoever lost the answer may type on, and send the form again. */
  offerPlan(
    label: string,
    {dollars, fee = 0, isForHelpers, months, requiresApproval = false}: Offer,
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
    return this.changeWhileRead('api-create', {
      plan,
      requestId: offerIds[label],
      type: 'membershipPlan',
    })
  }

  ask<Answer>(name: string, callable: string, data: object = {}) {
    return this.call<Answer>(name, callable, {communityId: this.groupId, ...data})
  }
  lead<Answer>(callable: string, data: object) {
    return this.ask<Answer>(leader, callable, data)
  }

  payer(name: string) {
    const payer = this.payers.get(name)
    if (!payer) throw new Error(`${name} pays nothing`)
    return payer
  }
  get settings() {
    return readPaymentSettings(this.world.database, this.groupId)
  }
  findPlan(isWanted: (plan: Plan) => boolean) {
    return Object.values(this.settings.membershipPlans ?? {}).find(isWanted)
  }
  /** A plan that the group still sells. */
  findOffer(name: string) {
    return this.findPlan(plan => plan.name === name && plan.active === true)
  }
  holdsRole(name: string, role: string) {
    return this.read(`communityRoleMembers/${this.groupId}/${this.roleIds[role]}/${name}`) === true
  }
  debtsOf(name: string) {
    return this.list<{paymentIntentId?: string}>(`stripe/incompletePayments/${name}`)
  }
  chargesOf(name: string) {
    return findIntents(this.world.database, ({purpose}) => purpose?.userId === name)
  }

  /** Until when the page says that nothing is billed: a leader's word, a running trial, or the group's offer. */
  readFreeDays(name: string) {
    const user = `stripe/users/${name}/freeTrialOverrides/${this.groupId}`
    const promised = this.read<number>(`${user}/freeTrialEnd`) ?? 0
    if (promised > clock.time) return promised
    const standing = this.read<MembershipStatus>(membershipStatusPath(this.groupId, name))
    if (standing) {
      return standing.status === 'trialing' ? (standing.currentPeriodEndTimestamp ?? 0) : 0
    }
    const member = `communityMembers/${this.groupId}/${name}`
    const joined = this.read<number>(`${member}/timestampFirstJoined`) ?? clock.time
    const profile = `communityProfiles/${this.groupId}`
    const launched = this.read<number>(`${profile}/membershipLaunchedAt`) ?? 0
    const days = this.read<number>(`${profile}/freeTrialNumDays`) ?? 0
    return days && addDays(Math.max(joined, launched), days)
  }

  look(name: string) {
    const held = this.read<Subscription>(`${subscriptionsPath}/byGroup/${this.groupId}/${name}`)
    const standing = this.read<MembershipStatus>(membershipStatusPath(this.groupId, name))
    const live = isLive(held) ? held : null
    const isMember = this.read(`communityMembers/${this.groupId}/${name}`) !== null
    const plan = this.findPlan(({id}) => id === live?.priceId)
    const next = this.findPlan(({id}) => id === (live?.nextPeriodPriceId || live?.priceId))
    const exemptRoles = roleNames.filter(role => {
      const benefits = `communityRoles/${this.groupId}/${this.roleIds[role]}/benefits`
      return this.holdsRole(name, role) && this.read(`${benefits}/paidMembershipExempt`) === true
    })
    // One that was refused, and then spared for a while, is still to be paid.
    const fees = live?.status === 'trialing' ? this.payer(name).fees : live?.initiationFees
    const fee = fees?.[next?.id ?? ''] ?? 0
    const cents = priceOf(next) + Math.min(fee, feeOf(next))
    const goesOn = isMember && live && !live.paused && !live.cancelAtPeriodEnd
    const isBilled = goesOn && live.status !== 'past_due' && cents > 0
    return {
      /** "Next billing cycle", with the plan's price */
      bill: isBilled ? {at: live.currentPeriodEndTimestamp, cents} : null,
      hasAccess: isAdmitted(this.world.database, this.groupId, name),
      isExempt: exemptRoles.length > 0,
      /** also by a role that their own plan doesn't bring */
      isExemptFromPlan: exemptRoles.some(role => !plan?.roleIds?.[this.roleIds[role] ?? '']),
      isMember,
      isRequired: this.settings.active === true && this.settings.membershipType === 'required',
      live,
      news: JSON.stringify(this.read(`inbox/notifications/${name}/membership_${this.groupId}`)),
      plan,
      /** also of a subscription that has ended */
      periodEnd: held?.currentPeriodEndTimestamp ?? 0,
      trialEnd: standing?.status === 'trialing' ? (standing.currentPeriodEndTimestamp ?? 0) : 0,
    }
  }

  /** A leader changes a plan while others read it. */
  changeWhileRead(callable: string, data: object) {
    this.shownPlans = this.settings.membershipPlans ?? {}
    return this.lead(callable, data)
  }

  /** Those who hold a plan whose roles change hold them afterwards, or don't: both are fair. */
  noteNewRoles(planId: string) {
    for (const name of memberNames) {
      if (this.look(name).plan?.id === planId) this.payer(name).saidOfHelpers = 'either'
    }
  }

  /** Day by day; the back end does what is due then. */
  pass(days: number) {
    if (days >= 1) this.shownPlans = {}
    for (let left = days; left > 0; left -= 1) {
      clock.time += Math.min(1, left) * DAY
      const {changes} = this
      processDueMemberships(this.world)
      if (changes !== this.changes || left <= 1) this.watch()
    }
  }
}
