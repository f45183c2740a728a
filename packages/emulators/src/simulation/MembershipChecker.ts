import {DAY} from '../durations.ts'
import {addPeriods, isWholeMonthsAfter, monthsOf} from '../payments/periods.ts'
import type {MembershipPurpose} from '../payments/buyMembership.ts'
import {purposeOf} from '../payments/charges.ts'
import type {Intent} from '../payments/provider/provider.ts'
import {clock} from './findViolations.ts'
import {feeOf, memberNames, MembershipState, priceOf} from './MembershipState.ts'
import type {MemberState} from './MembershipState.ts'

/** Members keep access for 14 days after a declined payment. */
const gracePeriod = 14 * DAY
const maxTrial = 30 * DAY

const formatCents = (cents: number) => `$${(cents / 100).toFixed(2)}`
const day = (time: number) =>
  time === Infinity ? 'no end date' : new Date(time).toISOString().slice(0, 10)

type Change = {current: MemberState; name: string; previous: MemberState}

/** Whether the member has a new notification; a removed one doesn't count. */
const hasNewNotification = (previous: MemberState, current: MemberState) =>
  previous.notification !== current.notification && current.notification !== 'null'

/** Checks that charges, access and roles match what members were told. */
export class MembershipChecker extends MembershipState {
  private previousStates = new Map<string, MemberState>()
  private readonly checkedIntentIds = new Set<string>()

  checkInvariants() {
    const changes = memberNames.map(name => {
      const current = this.readMember(name)
      return {current, name, previous: this.previousStates.get(name) ?? current}
    })
    for (const change of changes) {
      this.updateFreeAccess(change)
      this.updateRenewalStart(change)
    }
    for (const change of changes) {
      for (const charge of this.listCharges(change.name)) this.checkCharge(change, charge)
    }
    for (const change of changes) {
      this.updatePermanentAccess(change)
      this.checkDebts(change)
      this.checkNextBill(change)
      this.checkPaymentLists(change.name)
      this.checkAccess(change)
      this.checkRoles(change)
    }
    this.previousStates = new Map(changes.map(({current, name}) => [name, current]))
    this.currentAction = {by: '', kind: ''}
  }

  private isOwnAction(name: string, ...kinds: string[]) {
    return (
      this.currentAction.by === name &&
      (kinds.length === 0 || kinds.includes(this.currentAction.kind))
    )
  }

  /** Extends free access when a trial begins. Leaving the group ends a one-time plan. */
  private updateFreeAccess({current, name, previous}: Change) {
    const payer = this.getPayer(name)
    const startsTrial =
      (!previous.isMember && current.isMember) || (!previous.isRequired && current.isRequired)
    if (startsTrial)
      payer.freeAccessUntil = Math.max(payer.freeAccessUntil, clock.time + maxTrial + gracePeriod)
    if (previous.isExempt && !current.isExempt) {
      // The period in which an exemption ends is free.
      const end = current.subscription ? current.periodEnd : clock.time + maxTrial
      payer.freeAccessUntil = Math.max(payer.freeAccessUntil, end + gracePeriod)
    }
    if (previous.isMember && !current.isMember && payer.paid.until === Infinity) {
      payer.paid.until = current.periodEnd
    }
  }

  /** The renewal day changes when a trial begins, and when billing resumes after an exemption. */
  private updateRenewalStart({current, name, previous}: Change) {
    if (!current.subscription) return
    const payer = this.getPayer(name)
    const {currentPeriodStartTimestamp: start, id, status} = current.subscription
    const isResumed =
      previous.subscription?.paused &&
      !current.subscription.paused &&
      current.periodEnd !== previous.periodEnd
    if (status === 'trialing') payer.renewalStart = {id: '', time: 0}
    else if (isResumed) payer.renewalStart = {id, time: current.periodEnd}
    else if (!priceOf(current.plan) && payer.renewalStart.id !== id)
      payer.renewalStart = {id, time: start}
  }

  /** An active plan without a recurring price has no end date. */
  private updatePermanentAccess({current, name}: Change) {
    const {paid} = this.getPayer(name)
    // A member who became exempt before paying the initiation fee owes it after the exemption.
    const owesFee = Boolean(current.subscription?.initiationFees?.[current.plan?.id ?? ''])
    if (
      current.isMember &&
      current.plan &&
      !priceOf(current.plan) &&
      current.subscription?.status === 'active' &&
      !owesFee
    ) {
      Object.assign(paid, {until: Infinity, value: 0})
    } else if (current.isMember && current.plan && paid.value === 0)
      paid.until = Math.min(paid.until, clock.time)
  }

  private checkCharge(change: Change, intent: Intent) {
    const purpose = purposeOf<MembershipPurpose>(intent, 'groupMembership')
    if (!purpose || intent.status !== 'succeeded' || this.checkedIntentIds.has(intent.id)) return
    this.checkedIntentIds.add(intent.id)
    const {current, name, previous} = change
    const {amount = 0} = intent
    const plan = this.findPlan(({id}) => id === purpose.planId)
    if (!plan) return this.check('a charge belongs to an existing plan', false, purpose.planId)
    const {paid} = this.getPayer(name)
    const until = priceOf(plan) ? current.periodEnd : Infinity
    const payment = `${name} paid ${formatCents(amount)} for “${plan.name}” on ${day(clock.time)}`
    this.check('an exempt member isn’t charged', !previous.isExemptFromPlan, payment)
    if (purpose.kind !== 'renewal') {
      const {billingStartsAt = 0, cents = 0} = this.getPayer(name).shownTerms[plan.id] ?? {}
      const details = `${payment}, and had read ${formatCents(cents)} from ${day(billingStartsAt)} on`
      const isShown = amount <= cents + 1 && billingStartsAt <= clock.time
      this.check('a purchase charges the last shown price', isShown, details)
    }
    this.checkRenewalDay(change)
    if (this.isOwnAction(name, 'changes plan')) {
      const unused = (paid.value * Math.max(0, paid.until - clock.time)) / (paid.until - paid.from)
      const left = paid.until < Infinity && unused ? unused : 0
      const value = (priceOf(plan) * (current.periodEnd - clock.time)) / (monthsOf(plan) * 28 * DAY)
      const expected = value - left + (left ? 0 : feeOf(plan))
      const details = `${payment}, expected ${formatCents(expected)}`
      this.check(
        'a plan change only charges the difference',
        amount <= expected * 1.05 + 50,
        details,
      )
      // The value above is for months of 28 days.
      const minimum = (value * 28) / 31 - left
      this.check(
        'a plan change credits no more than was paid',
        amount >= minimum * 0.95 - 50,
        details,
      )
      this.getPayer(name).paid = {from: clock.time, until, value}
      return undefined
    }
    const isPaid =
      paid.until > clock.time && (paid.until < Infinity || purpose.planId === previous.plan?.id)
    const paidUntil = `${payment}, and had paid until ${day(paid.until)}`
    this.check('a member doesn’t pay twice for the same period', !isPaid, paidUntil)
    this.checkAmount(change, {amount, payment}, purpose)
    const isRenewal = purpose.kind === 'renewal'
    // After a declined renewal, the period starts on the day when it was due.
    const due = isRenewal
      ? clock.time - 2 * DAY - (this.isOwnAction(name) ? gracePeriod : 0)
      : clock.time
    const isFullPeriod = current.periodEnd >= addPeriods(due, 1, plan) - DAY / 2
    const details = `${payment}, and the period ends on ${day(current.periodEnd)}`
    this.check('a payment covers a full period', isFullPeriod, details)
    const from = Math.min(clock.time, addPeriods(current.periodEnd, -1, plan))
    this.getPayer(name).paid = {from, until, value: priceOf(plan)}
    return undefined
  }

  /** A membership bought on the 31st is renewed on the 31st, or on the last day of shorter months. */
  private checkRenewalDay({current, name, previous}: Change) {
    if (!current.subscription) return
    const {currentPeriodStartTimestamp: start, id} = current.subscription
    const payer = this.getPayer(name)
    // Changing the billing interval within a period starts a new one.
    const isNewInterval =
      this.isOwnAction(name, 'changes plan') &&
      start !== previous.subscription?.currentPeriodStartTimestamp
    if (payer.renewalStart.id !== id || isNewInterval) payer.renewalStart = {id, time: start}
    const {time} = payer.renewalStart
    const details = `${name}’s membership started on ${day(time)} and renews on ${day(current.periodEnd)}`
    const isSame = isWholeMonthsAfter(time, current.periodEnd)
    this.check('a membership renews on the day of the month when it started', isSame, details)
  }

  private checkAmount(
    {name, previous}: Change,
    {amount, payment}: {amount: number; payment: string},
    {kind}: MembershipPurpose,
  ) {
    if (this.isOwnAction(name, 'buys')) {
      const details = `${payment}, with a trial until ${day(previous.trialEnd)}`
      this.check(
        'a member isn’t charged during a free trial',
        previous.trialEnd <= clock.time,
        details,
      )
    } else if (this.isOwnAction(name)) {
      const isDue = kind !== 'renewal' || (previous.isMember && previous.subscription !== null)
      this.check('an ended membership isn’t charged', isDue, payment)
    } else {
      const {at, cents} = previous.bill ?? {at: 0, cents: amount}
      this.check('a renewal is announced', previous.bill !== null, payment)
      const announcedDate = `${payment}, announced for ${day(at)}`
      this.check(
        'a renewal isn’t charged before the announced date',
        clock.time >= at,
        announcedDate,
      )
      const announcedPrice = `${payment}, announced ${formatCents(cents)}`
      this.check('a renewal costs no more than announced', amount <= cents, announcedPrice)
    }
  }

  private checkDebts({current, name}: Change) {
    const hasOpenRenewal = this.listCharges(name).some(
      ({purpose, status}) => purpose?.kind === 'renewal' && status.startsWith('requires'),
    )
    const isSubscribed = current.isMember && current.subscription !== null
    const details = `${name} has an unpaid renewal`
    this.check('an ended membership has no debts', !hasOpenRenewal || isSubscribed, details)
    this.check(
      'an exempt member has no debts',
      !hasOpenRenewal || !current.isExemptFromPlan,
      details,
    )
    const isPastDue = current.isMember && current.subscription?.status === 'past_due'
    const debtCount = this.listDebts(name).length
    const debtDetails = `${name} has ${debtCount} incomplete payments on ${day(clock.time)}`
    this.check('only past due members have debts', debtCount === 0 || isPastDue, debtDetails)
    const isCovered = isPastDue && this.hasWorkingCard(name)
    const since = `${name} is past due on ${day(clock.time)}`
    this.check('a member with a working card isn’t past due', !isCovered, since)
    const {paid} = this.getPayer(name)
    const isShorter =
      current.subscription && paid.until < Infinity && current.periodEnd < paid.until - DAY / 2
    const dates = `${name} had paid until ${day(paid.until)}, but the period ends on ${day(current.periodEnd)}`
    this.check('a paid period isn’t shortened', !isShorter, dates)
  }

  private checkNextBill({current, name, previous}: Change) {
    this.checkExemption({current, name, previous})
    const {bill} = current
    if (!bill || current.subscription?.id !== previous.subscription?.id) return
    const isOwnDecision = this.isOwnAction(name, 'buys', 'changes plan', 'restores')
    const isRestored = previous.subscription?.cancelAtPeriodEnd === true && !isOwnDecision
    const nextBill = `${name} will be charged ${formatCents(bill.cents)}`
    this.check('a canceled membership isn’t renewed', !isRestored, nextBill)
    const isDue = previous.bill !== null && previous.bill.at <= clock.time
    const isKnown = this.currentAction.by === name || hasNewNotification(previous, current) || isDue
    // A raised initiation fee doesn't apply to members who have chosen the plan. One that was removed and
    // added again can.
    if (
      isKnown ||
      previous.subscription?.status === 'past_due' ||
      this.currentAction.kind === 'changes a fee'
    )
      return
    const {at, cents} = previous.bill ?? {at: Infinity, cents: 0}
    const details = `${name} will be charged ${formatCents(bill.cents)} on ${day(bill.at)}, announced ${formatCents(cents)}`
    const isAnnounced = bill.at >= at - DAY / 2 && bill.cents <= cents
    this.check('a new, higher or earlier charge is announced', isAnnounced, details)
  }

  /** After an exemption, members have up to seven free days to decide, but not a whole free period. */
  private checkExemption({current, name, previous}: Change) {
    if (!current.bill || !previous.subscription?.paused) return
    const {paid} = this.getPayer(name)
    const trialEnd = current.subscription?.status === 'trialing' ? previous.periodEnd : 0
    const last = Math.max(paid.until, trialEnd, clock.time + 7 * DAY)
    const details = `${name} had paid until ${day(paid.until)}, and will be charged on ${day(current.bill.at)}`
    this.check('billing resumes within 7 days of an exemption', current.bill.at <= last, details)
  }

  /** Compares the payments that the group and the member see with those at the provider. */
  private checkPaymentLists(name: string) {
    const sum = (amounts: (number | undefined)[]) =>
      amounts.reduce<number>((total, amount = 0) => total + amount, 0)
    const charges = this.listCharges(name).filter(({status}) => status === 'succeeded')
    const paid = sum(charges.map(({amount = 0, refundedAmount = 0}) => amount - refundedAmount))
    type Payment = {amountInCents: number; payerUserId: string}
    for (const list of [`communityPayments/${this.groupId}`, `userPayments/${name}`]) {
      const own = this.list<Payment>(`stripe/${list}`).filter(each => each.payerUserId === name)
      const shown = sum(own.map(({amountInCents}) => amountInCents))
      const details = `${name} paid ${formatCents(paid)}, ${list} shows ${formatCents(shown)}`
      this.check('payment lists match the provider’s', shown === paid, details)
    }
  }

  private checkAccess({current, name, previous}: Change) {
    if (!current.isMember) return
    const isAskedToChoose = current.notification.includes('Choose a')
    const isFree = current.isExemptFromPlan || !current.isRequired || current.trialEnd > clock.time
    const request = `${name} has the notification ${current.notification}`
    this.check(
      'only members who need a plan are asked to choose one',
      !isAskedToChoose || !isFree,
      request,
    )
    const {freeAccessUntil, paid} = this.getPayer(name)
    const isPaid = paid.until > clock.time
    const until = `${name} had paid until ${day(paid.until)}`
    this.check(
      'a paying member keeps the subscription',
      !isPaid || current.subscription !== null,
      until,
    )
    if (!current.isRequired) return
    if (current.hasAccess) {
      const last = Math.max(freeAccessUntil, paid.until + gracePeriod) + 2 * DAY
      const isEntitled = this.currentAction.kind !== '' || current.isExempt || last >= clock.time
      const details = `${name} has access on ${day(clock.time)}, expected until ${day(last)}`
      this.check('a member who hasn’t paid has no access', isEntitled, details)
      return
    }
    const details = `${name} has no access on ${day(clock.time)}`
    this.check('an exempt member has access', !current.isExempt, details)
    this.check('a paying member has access', !isPaid, details)
    this.check('a new member has access', previous.isMember, details)
    const hadTrial = previous.trialEnd > clock.time && this.currentAction.kind !== 'changes a trial'
    this.check('a free trial lasts until the announced date', !hadTrial, details)
    // Members who canceled know the end date, unless it passed while they were exempt.
    const isOnTime = previous.periodEnd >= clock.time - 2 * DAY
    const isEnding =
      previous.subscription?.cancelAtPeriodEnd === true && !previous.isExemptFromPlan && isOnTime
    const isAnnounced = hasNewNotification(previous, current) || isEnding || this.isOwnAction(name)
    const isUnannounced = previous.isMember && previous.hasAccess && !isAnnounced
    this.check('losing access is announced', !isUnannounced, details)
  }

  private checkRoles({current, name, previous}: Change) {
    const payer = this.getPayer(name)
    const isIncluded = current.plan?.roleIds?.[this.roleIds.helpers ?? ''] === true
    if (!current.isMember) payer.helpersOverride = undefined
    // Only a change to another plan can restore a role that a leader has removed.
    else if (
      payer.helpersOverride === false &&
      isIncluded &&
      previous.plan?.id !== current.plan?.id
    ) {
      payer.helpersOverride = 'either'
    }
    const override = payer.helpersOverride
    if (override === 'either') return
    const isExpected = current.isMember && (override ?? isIncluded)
    const details = `${name} ${isExpected ? 'doesn’t have' : 'has'} the role “helpers” on ${day(clock.time)}`
    const isCorrect = this.holdsRole(name, 'helpers') === isExpected
    const source = override === undefined ? 'plan' : 'leader'
    this.check(`members have the roles that the ${source} gives them`, isCorrect, details)
  }
}
