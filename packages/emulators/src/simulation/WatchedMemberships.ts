import {DAY} from '../durations.ts'
import {addPeriods, isWholeMonthsAfter, monthsOf} from '../payments/periods.ts'
import type {MembershipPurpose} from '../payments/buyMembership.ts'
import {purposeOf} from '../payments/charges.ts'
import type {Intent} from '../payments/provider/provider.ts'
import {clock} from './histories.ts'
import {feeOf, memberNames, MembershipScene, priceOf} from './MembershipScene.ts'
import type {Look} from './MembershipScene.ts'

/** In which a refused payment changes nothing. */
const grace = 14 * DAY
const longestTrial = 30 * DAY

const money = (cents: number) => `$${(cents / 100).toFixed(2)}`
const day = (time: number) =>
  time === Infinity ? 'for ever' : new Date(time).toISOString().slice(0, 10)

type Change = {is: Look; name: string; was: Look}

/** News that only went away tell nobody anything. */
const isNews = (was: Look, is: Look) => was.news !== is.news && is.news !== 'null'

/** What members were told, against what became of their money, their access and their roles. */
export class WatchedMemberships extends MembershipScene {
  private former = new Map<string, Look>()
  private readonly judged = new Set<string>()

  watch() {
    const changes = memberNames.map(name => {
      const is = this.look(name)
      return {is, name, was: this.former.get(name) ?? is}
    })
    for (const change of changes) {
      this.noteTime(change)
      this.noteFirstDay(change)
    }
    for (const change of changes) {
      for (const charge of this.chargesOf(change.name)) this.judgeCharge(change, charge)
    }
    for (const change of changes) {
      this.notePaidForGood(change)
      this.judgeDebts(change)
      this.judgeBills(change)
      this.judgeBooks(change.name)
      this.judgeAccess(change)
      this.judgeRoles(change)
    }
    this.former = new Map(changes.map(({is, name}) => [name, is]))
    this.act = {by: '', kind: ''}
  }

  private isOwnAct(name: string, ...kinds: string[]) {
    return this.act.by === name && (kinds.length === 0 || kinds.includes(this.act.kind))
  }

  /** Joining, a launch and the end of an exemption begin a trial; leaving ends what was paid for good. */
  private noteTime({is, name, was}: Change) {
    const payer = this.payer(name)
    const isBeginning = (!was.isMember && is.isMember) || (!was.isRequired && is.isRequired)
    if (isBeginning) payer.freeUntil = Math.max(payer.freeUntil, clock.time + longestTrial + grace)
    if (was.isExempt && !is.isExempt) {
      // The period in which an exemption ends is a gift.
      const end = is.live ? is.periodEnd : clock.time + longestTrial
      payer.freeUntil = Math.max(payer.freeUntil, end + grace)
    }
    if (was.isMember && !is.isMember && payer.paid.until === Infinity) {
      payer.paid.until = is.periodEnd
    }
  }

  /** A trial, and exempt days after what was paid, are followed by a period that is counted anew. */
  private noteFirstDay({is, name, was}: Change) {
    if (!is.live) return
    const payer = this.payer(name)
    const {currentPeriodStartTimestamp: start, id, status} = is.live
    const isResumed = was.live?.paused && !is.live.paused && is.periodEnd !== was.periodEnd
    if (status === 'trialing') payer.since = {id: '', time: 0}
    else if (isResumed) payer.since = {id, time: is.periodEnd}
    else if (!priceOf(is.plan) && payer.since.id !== id) payer.since = {id, time: start}
  }

  /** What costs nothing any more lasts until a plan with a price follows. */
  private notePaidForGood({is, name}: Change) {
    const {paid} = this.payer(name)
    // Exempt before the first payment went through, they owe its fee once that ends.
    const isOwing = Boolean(is.live?.initiationFees?.[is.plan?.id ?? ''])
    if (is.isMember && is.plan && !priceOf(is.plan) && is.live?.status === 'active' && !isOwing) {
      Object.assign(paid, {until: Infinity, worth: 0})
    } else if (is.isMember && is.plan && paid.worth === 0)
      paid.until = Math.min(paid.until, clock.time)
  }

  private judgeCharge(change: Change, intent: Intent) {
    const purpose = purposeOf<MembershipPurpose>(intent, 'groupMembership')
    if (!purpose || intent.status !== 'succeeded' || this.judged.has(intent.id)) return
    this.judged.add(intent.id)
    const {is, name, was} = change
    const {amount = 0} = intent
    const plan = this.findPlan(({id}) => id === purpose.planId)
    if (!plan) return this.promise('what is paid for exists', false, purpose.planId)
    const {paid} = this.payer(name)
    const until = priceOf(plan) ? is.periodEnd : Infinity
    const taken = `${name} paid ${money(amount)} for “${plan.name}” on ${day(clock.time)}`
    this.promise('who is exempt pays nothing', !was.isExemptFromPlan, taken)
    if (purpose.kind !== 'renewal') {
      const {billingStartsAt = 0, cents = 0} = this.payer(name).read[plan.id] ?? {}
      const fact = `${taken}, and had read ${money(cents)} from ${day(billingStartsAt)} on`
      const isRead = amount <= cents + 1 && billingStartsAt <= clock.time
      this.promise('people pay what they read last', isRead, fact)
    }
    this.judgeDay(change)
    if (this.isOwnAct(name, 'changes plan')) {
      const unused = (paid.worth * Math.max(0, paid.until - clock.time)) / (paid.until - paid.from)
      const left = paid.until < Infinity && unused ? unused : 0
      const worth = (priceOf(plan) * (is.periodEnd - clock.time)) / (monthsOf(plan) * 28 * DAY)
      const fair = worth - left + (left ? 0 : feeOf(plan))
      const fact = `${taken}, which was ${money(fair)}`
      this.promise('a change costs the difference', amount <= fair * 1.05 + 50, fact)
      // The months above are short.
      const least = (worth * 28) / 31 - left
      this.promise('a change credits only what was paid', amount >= least * 0.95 - 50, fact)
      this.payer(name).paid = {from: clock.time, until, worth}
      return undefined
    }
    const isPaid =
      paid.until > clock.time && (paid.until < Infinity || purpose.planId === was.plan?.id)
    const isTwice = `${taken}, and had paid until ${day(paid.until)}`
    this.promise('nobody pays twice for a time', !isPaid, isTwice)
    this.judgeAmount(change, {amount, taken}, purpose)
    const isRenewal = purpose.kind === 'renewal'
    // A renewal that was refused at first counts from the day on which it was due.
    const due = isRenewal ? clock.time - 2 * DAY - (this.isOwnAct(name) ? grace : 0) : clock.time
    const isWhole = is.periodEnd >= addPeriods(due, 1, plan) - DAY / 2
    const fact = `${taken}, which ends on ${day(is.periodEnd)}`
    this.promise('who pays gets the whole time', isWhole, fact)
    const from = Math.min(clock.time, addPeriods(is.periodEnd, -1, plan))
    this.payer(name).paid = {from, until, worth: priceOf(plan)}
    return undefined
  }

  /** Bought on the 31st, a membership is renewed on each 31st, and on the last day of a shorter month. */
  private judgeDay({is, name, was}: Change) {
    if (!is.live) return
    const {currentPeriodStartTimestamp: start, id} = is.live
    const payer = this.payer(name)
    // Another rhythm, chosen in the middle of a period, begins one of its own.
    const isAnew =
      this.isOwnAct(name, 'changes plan') && start !== was.live?.currentPeriodStartTimestamp
    if (payer.since.id !== id || isAnew) payer.since = {id, time: start}
    const {time} = payer.since
    const fact = `${name}’s began on ${day(time)}, and is renewed on ${day(is.periodEnd)}`
    const isSame = isWholeMonthsAfter(time, is.periodEnd)
    this.promise('a membership is renewed on the day of its purchase', isSame, fact)
  }

  private judgeAmount(
    {name, was}: Change,
    {amount, taken}: {amount: number; taken: string},
    {kind}: MembershipPurpose,
  ) {
    if (this.isOwnAct(name, 'buys')) {
      const fact = `${taken}, and read of one until ${day(was.trialEnd)}`
      this.promise('a free trial is free', was.trialEnd <= clock.time, fact)
    } else if (this.isOwnAct(name)) {
      const isOwing = kind !== 'renewal' || (was.isMember && was.live !== null)
      this.promise('whose membership has ended owes nothing', isOwing, taken)
    } else {
      const {at, cents: told} = was.bill ?? {at: 0, cents: amount}
      this.promise('nobody pays without having been told', was.bill !== null, taken)
      const isEarly = `${taken}, not on ${day(at)}`
      this.promise('nobody pays earlier than told', clock.time >= at, isEarly)
      const isMore = `${taken}, and had read ${money(told)}`
      this.promise('nobody pays more than told', amount <= told, isMore)
    }
  }

  private judgeDebts({is, name}: Change) {
    const owes = this.chargesOf(name).some(
      ({purpose, status}) => purpose?.kind === 'renewal' && status.startsWith('requires'),
    )
    const isOwing = is.isMember && is.live !== null
    const fact = `${name} is still asked for a renewal`
    this.promise('whose membership has ended owes nothing', !owes || isOwing, fact)
    this.promise('who is exempt owes nothing', !owes || !is.isExemptFromPlan, fact)
    const isPastDue = is.isMember && is.live?.status === 'past_due'
    const isCovered = isPastDue && this.hasWorkingCard(name)
    const since = `${name} is past due on ${day(clock.time)}`
    this.promise('who has a working card is never past due', !isCovered, since)
    const {paid} = this.payer(name)
    const isShorter = is.live && paid.until < Infinity && is.periodEnd < paid.until - DAY / 2
    const dates = `${name} had paid until ${day(paid.until)}, now ${day(is.periodEnd)}`
    this.promise('what is paid is not shortened', !isShorter, dates)
  }

  private judgeBills({is, name, was}: Change) {
    this.judgeExemptDays({is, name, was})
    const {bill} = is
    if (!bill || is.live?.id !== was.live?.id) return
    const isWanted = this.isOwnAct(name, 'buys', 'changes plan', 'restores')
    const isBack = was.live?.cancelAtPeriodEnd === true && !isWanted
    const again = `${name} is to pay ${money(bill.cents)} again`
    this.promise('who has canceled pays no more', !isBack, again)
    const isDue = was.bill !== null && was.bill.at <= clock.time
    const isKnown = this.act.by === name || isNews(was, is) || isDue
    // A fee that rises counts for nobody who has chosen; one that was taken away and returns may.
    if (isKnown || was.live?.status === 'past_due' || this.act.kind === 'changes a fee') return
    const {at, cents} = was.bill ?? {at: Infinity, cents: 0}
    const fact = `${name} read ${money(cents)}, and will pay ${money(bill.cents)} on ${day(bill.at)}`
    const isSame = bill.at >= at - DAY / 2 && bill.cents <= cents
    this.promise('no bill comes, grows or moves nearer without a word', isSame, fact)
  }

  /** Exempt days are free, and so is the time to think about it afterwards: not a period. */
  private judgeExemptDays({is, name, was}: Change) {
    if (!is.bill || !was.live?.paused) return
    const {paid} = this.payer(name)
    const trialEnd = is.live?.status === 'trialing' ? was.periodEnd : 0
    const last = Math.max(paid.until, trialEnd, clock.time + 7 * DAY)
    const fact = `${name} had paid until ${day(paid.until)}, and pays again on ${day(is.bill.at)}`
    this.promise('exempt days give no further time away', is.bill.at <= last, fact)
  }

  /** The lists of both sides say what the provider says. */
  private judgeBooks(name: string) {
    const sum = (amounts: (number | undefined)[]) =>
      amounts.reduce<number>((total, amount = 0) => total + amount, 0)
    const charges = this.chargesOf(name).filter(({status}) => status === 'succeeded')
    const taken = sum(charges.map(({amount}) => amount))
    type Payment = {amountInCents: number; payerUserId: string}
    for (const list of [`communityPayments/${this.groupId}`, `userPayments/${name}`]) {
      const own = this.list<Payment>(`stripe/${list}`).filter(each => each.payerUserId === name)
      const shown = sum(own.map(({amountInCents}) => amountInCents))
      const fact = `${name} paid ${money(taken)}, a list says ${money(shown)}`
      this.promise('lists show what was taken', shown === taken, fact)
    }
  }

  private judgeAccess({is, name, was}: Change) {
    if (!is.isMember) return
    const isAsked = is.news.includes('Choose a')
    const isFree = is.isExemptFromPlan || !is.isRequired || is.trialEnd > clock.time
    const asked = `${name} reads ${is.news}`
    this.promise('who need not choose a plan is not asked to', !isAsked || !isFree, asked)
    const {freeUntil, paid} = this.payer(name)
    const isPaid = paid.until > clock.time
    const until = `${name} had paid until ${day(paid.until)}`
    this.promise('who has paid keeps the membership', !isPaid || is.live !== null, until)
    if (!is.isRequired) return
    if (is.hasAccess) {
      const last = Math.max(freeUntil, paid.until + grace) + 2 * DAY
      const isFair = this.act.kind !== '' || is.isExempt || last >= clock.time
      const fact = `${name} is let in on ${day(clock.time)}, and had until ${day(last)}`
      this.promise('who hasn’t paid stays out', isFair, fact)
      return
    }
    const fact = `${name} is locked out on ${day(clock.time)}`
    this.promise('who is exempt comes in', !is.isExempt, fact)
    this.promise('who has paid comes in', !isPaid, fact)
    this.promise('who is let in finds the group open', was.isMember, fact)
    const hadTrial = was.trialEnd > clock.time && this.act.kind !== 'changes a trial'
    this.promise('a free trial lasts as long as told', !hadTrial, fact)
    // Who canceled knows the day, unless it passed while they were exempt.
    const isOnTime = was.periodEnd >= clock.time - 2 * DAY
    const isEnding = was.live?.cancelAtPeriodEnd === true && !was.isExemptFromPlan && isOnTime
    const isTold = isNews(was, is) || isEnding || this.isOwnAct(name)
    const isSilent = was.isMember && was.hasAccess && !isTold
    this.promise('nobody is locked out unannounced', !isSilent, fact)
  }

  private judgeRoles({is, name, was}: Change) {
    const payer = this.payer(name)
    const isBrought = is.plan?.roleIds?.[this.roleIds.helpers ?? ''] === true
    if (!is.isMember) payer.saidOfHelpers = undefined
    // Another plan may bring anew what a leader took; nothing else may.
    else if (payer.saidOfHelpers === false && isBrought && was.plan?.id !== is.plan?.id) {
      payer.saidOfHelpers = 'either'
    }
    const said = payer.saidOfHelpers
    if (said === 'either') return
    const isDue = is.isMember && (said ?? isBrought)
    const fact = `${name} ${isDue ? 'has lost' : 'holds'} it on ${day(clock.time)}`
    const isKept = this.holdsRole(name, 'helpers') === isDue
    const word = said === undefined ? 'plan says' : 'leader said'
    this.promise(`a role stays as the ${word}`, isKept, fact)
  }
}
