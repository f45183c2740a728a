import {DAY, HOUR, MINUTE} from '../durations.ts'
import {findIntents, readPaymentMethod} from '../payments/provider/provider.ts'
import type {Intent} from '../payments/provider/provider.ts'
import {getCancelDeadline} from './eventCheckout.ts'
import {EventState, guestNames} from './EventState.ts'
import {clock} from './findViolations.ts'

type Payment = {amountInCents: number}

const sum = (amounts: number[]) => amounts.reduce((total, amount) => total + amount, 0)
const formatCents = (cents: number) => `$${cents / 100}`

/** Checks that payments, places and notifications match what guests were told. */
export class EventChecker extends EventState {
  /** the amounts of debts by id, as “My Payments” showed them */
  private readonly knownDebts = new Map<string, number>()
  private readonly registeredNames = new Set<string>()
  private readonly debtors = new Set<string>()
  private readonly statuses = new Map<string, string>()
  private checkedAt = 0

  checkInvariants() {
    const wasOver = this.isOver()
    this.start = this.event?.timestamp ?? this.start
    if (wasOver && !this.isOver()) this.recordNewDate()
    const placed = this.event && !this.event.canceled ? this.listGuestsWithPlace() : []
    for (const name of guestNames) this.updateGuest(name, placed.includes(name))
    const refunded = new Set<string>()
    for (const intent of this.intents) {
      if (this.statuses.get(intent.id) === intent.status) continue
      this.statuses.set(intent.id, intent.status)
      if (intent.status === 'succeeded') this.checkCharge(intent, placed)
      if (intent.status === 'refunded') refunded.add(String(intent.purpose?.userId))
    }
    for (const name of guestNames) {
      const isNotified = this.findNotification(name, /payment is refunded/) !== undefined
      const isOwnAction = name === this.buyer || this.guest(name).hasDeletedAccount
      const hasRefund = refunded.has(name)
      this.check('a guest notified of a refund gets it', !isNotified || hasRefund, name)
      const isKnown = isNotified || isOwnAction || !hasRefund
      this.check('a refunded guest is notified', isKnown, name)
      this.checkGuest(name, placed.includes(name))
      this.checkNotifications(name)
    }
    this.checkPaymentLists()
    this.checkKnownFacts(placed)
    this.buyer = ''
  }

  private get intents() {
    return findIntents(
      this.world.database,
      ({amount, purpose}) => amount !== undefined && purpose?.eventId !== undefined,
    )
  }
  private sumPayments(name: string) {
    const payments = this.intents.filter(
      ({purpose, status}) => purpose?.userId === name && status === 'succeeded',
    )
    return sum(payments.map(({amount = 0}) => amount))
  }

  /** Returns the quoted price, or 0 for tickets that have become free since. */
  private getQuotedPrice(name: string) {
    const {quote} = this.guest(name)
    if (!quote) return 0
    const ticket =
      this.event?.registrationTypes?.[this.getAttendance(name).registrationTypeId ?? '']
    const isFree = quote.ticket?.priceInCents && !ticket?.priceInCents
    const areFree =
      quote.ticket?.guestSettings?.priceInCents && !ticket?.guestSettings?.priceInCents
    const guestIds = areFree ? [] : Object.keys(this.getAttendance(name).guests ?? {})
    const price = (isFree ? 0 : quote.ticketPrice) + sum(guestIds.map(id => quote.guests[id] ?? 0))
    return price && price + quote.fee
  }

  /** Whether the place was free when it should have been charged. Later price changes don't matter then. */
  private needsNoPayment(name: string) {
    const {quote, wasPlaced} = this.guest(name)
    if (!quote || !wasPlaced || this.getQuotedPrice(name) > 0 || this.sumPayments(name) > 0)
      return false
    // After the event, a declined payment is still owed.
    if (this.isOver() && this.listDebts(name).length > 0) return false
    // A debt is removed when the price becomes 0.
    if (this.debtors.has(name) && this.listDebts(name).length === 0) return true
    const deadline =
      quote.originalCancelUntil <= this.start ? quote.originalCancelUntil : quote.cancelUntil
    return Math.min(this.start, Math.max(deadline, getCancelDeadline(this))) <= clock.time
  }

  private recordNewDate() {
    for (const name of guestNames) {
      const guest = this.guest(name)
      guest.isLate = false
      if (guest.quote && guest.quote.cancelUntil <= clock.time) guest.rescheduledAt = clock.time
    }
  }

  private updateGuest(name: string, hasPlace: boolean) {
    const guest = this.guest(name)
    if (this.isHost(name)) guest.lastHostedAt = clock.time
    if (this.isHost(name) || (!guest.quote && name !== this.buyer)) guest.isFree = true
    if (!hasPlace && !this.isHost(name)) guest.placedSince = 0
    else if (guest.placedSince === 0) {
      guest.placedSince = clock.time
      guest.isLate ||= this.start <= clock.time && name !== this.buyer
    }
    if (
      this.findNotification(
        name,
        /only if you are checked in|waitlist now\. Your payment is refunded/,
      )
    ) {
      guest.isLate = true
    }
    if (this.read(`communityMembers/${this.groupId}/${name}`)) guest.leftGroupAt = 0
    else if (guest.leftGroupAt === 0) {
      guest.leftGroupAt = clock.time
      // Places that cost nothing when their guest leaves stay free.
      const isUnpaid = guest.quote && this.getQuotedPrice(name) === 0 && !this.sumPayments(name)
      if (isUnpaid && !guest.isLate && !this.isOver())
        Object.assign(guest, {isFree: true, quote: undefined})
    }
    // A guest who is removed after the event's end isn't refunded.
    const staysPaid = this.isOver() && this.sumPayments(name) > 0
    if (!this.isGoing(name) && !staysPaid) {
      Object.assign(guest, {isFree: false, isLate: false, quote: undefined})
    }
    this.updateCancelDeadline(name)
    if (!this.isOver()) guest.wasPlaced = hasPlace && !this.isHost(name)
    if (hasPlace && this.needsNoPayment(name))
      Object.assign(guest, {isFree: true, quote: undefined})
  }

  /**
   * Updates the deadline from notifications. After a move to an earlier date, guests can cancel until the new
   * start, or for 12 hours if it is sooner.
   */
  private updateCancelDeadline(name: string) {
    const {quote} = this.guest(name)
    const notification =
      this.findNotification(name, /refund before|(keep your|have a) place.* charged on/) ?? ''
    const [, day] =
      /(?:refund before|charged on) \w+, (.*?)(?:, unless|\.$)/m.exec(notification) ?? []
    if (!day || !quote) return
    const year = new Date(clock.time).getUTCFullYear()
    const deadline = Date.parse(day.replace(/^\w+ \d+/, `$&, ${year}`))
    // Guests who leave the group are reminded of the same deadline.
    const isReminder = /no longer in the group/.test(notification)
    // The waitlist has no deadline.
    const wasWaiting = quote.cancelUntil === 0 && /have a place now/.test(notification)
    const isKnown = isReminder || wasWaiting
    const latest = Math.max(this.start, clock.time + 12 * HOUR)
    const earliest = isKnown
      ? quote.cancelUntil
      : Math.min(quote.cancelUntil || Infinity, clock.time + DAY, latest)
    const hasTime = deadline >= earliest - MINUTE
    const invariant = 'guests have time to cancel when an event is moved to an earlier date'
    this.check(invariant, hasTime, notification)
    const endsWithStart = isKnown || deadline <= latest
    this.check('guests who know the start can’t cancel after it', endsWithStart, notification)
    quote.cancelUntil = deadline
    // Notices about a charge replace the deadline of the checkout for good.
    if (/charged on/.test(notification)) quote.originalCancelUntil = deadline
  }

  private checkCharge(intent: Intent, placed: string[]) {
    const {capturesLater, currency, paymentMethodId = '', purpose} = intent
    const name = String(purpose?.userId)
    const {lastHostedAt, hasDeletedAccount, isLate, leftGroupAt, rescheduledAt, quote} =
      this.guest(name)
    const debt = this.knownDebts.get(String(purpose?.paymentId))
    const [paid, expected] = [this.sumPayments(name), debt ?? this.getQuotedPrice(name)]
    const details = `${name} paid ${formatCents(paid)}, quoted ${formatCents(expected)}`
    this.check('a guest pays no more than the quoted price', paid <= expected, details)
    if (debt !== undefined) return
    const isAll = paid >= expected - (quote?.fee ?? 0)
    this.check('a charge is for the full quoted price', isAll, details)
    const currencies = `${name} paid ${currency}, quoted ${quote?.currency}`
    this.check('a guest pays in the quoted currency', currency === quote?.currency, currencies)
    this.check('only guests with a place are charged', placed.includes(name), details)
    // Guests who got a late place are charged at check-in, whatever the deadline.
    const isDue = isLate || clock.time >= (quote?.cancelUntil ?? 0)
    this.check('a guest isn’t charged before the announced date', isDue, details)
    if (name === this.buyer) return
    const isAttached = readPaymentMethod(this.world.database, paymentMethodId)?.customerId
    const isWarnedAfterLeaving =
      !leftGroupAt ||
      hasDeletedAccount ||
      this.findNotification(
        name,
        /keep your place|still on the waitlist|charged again|only if you are checked in|unless you cancel/,
        leftGroupAt,
      )
    this.check(
      'a deleted account isn’t charged before the event',
      !hasDeletedAccount || this.isOver(),
      details,
    )
    const isUsable = Boolean(isAttached || capturesLater || hasDeletedAccount)
    this.check('a replaced card isn’t charged', isUsable, details)
    const hadPlace = !isLate || this.getAttendance(name).checkedIn === true
    this.check('a late place is only charged after check-in', hadPlace, details)
    // "only if you are checked in" also announces a charge to guests who were checked in before.
    const newDatePattern = /new date|card is charged|charged again|only if you are checked in/
    const isWarnedAfterHosting =
      !lastHostedAt || this.findNotification(name, /card is charged|charged again/, lastHostedAt)
    this.check(
      'a former host is notified before being charged',
      Boolean(isWarnedAfterHosting),
      details,
    )
    const isWarnedOfDate =
      !rescheduledAt || this.findNotification(name, newDatePattern, rescheduledAt)
    this.check(
      'guests are notified before being charged for a new date of a past event',
      Boolean(isWarnedOfDate),
      details,
    )
    this.check(
      'a former group member is notified before being charged',
      Boolean(isWarnedAfterLeaving),
      details,
    )
  }

  private checkGuest(name: string, hasPlace: boolean) {
    const {isFree, isLate, placedSince, quote} = this.guest(name)
    const paid = this.sumPayments(name)
    const debts = this.listDebts(name)
    const details = `${name} has paid ${formatCents(paid)} and has ${debts.length} debts`
    // Nothing is refunded after the event.
    const isPayable = placedSince > 0 || this.isOver()
    this.check('a guest who loses the place is refunded', isPayable || paid === 0, details)
    this.check('a guest without a place has no debts', isPayable || debts.length === 0, details)
    const isOnce = debts.length <= (paid ? 0 : 1)
    this.check('a guest has at most one debt, and none after paying', isOnce, details)
    const isNew = debts.some(({id}) => !this.knownDebts.has(id))
    const isCovered = isNew && this.hasWorkingCard(name)
    this.check('a guest with a working saved card isn’t past due', !isCovered, details)
    if (debts.length > 0) this.debtors.add(name)
    else this.debtors.delete(name)
    for (const {amountInCents, id} of debts) {
      // The amount is fixed after the event.
      const maximum = (this.isOver() && this.knownDebts.get(id)) || this.getQuotedPrice(name)
      const amounts = `${name} owes ${formatCents(amountInCents)}, quoted ${formatCents(maximum)}`
      this.check('a guest owes no more than the quoted price', amountInCents <= maximum, amounts)
      this.knownDebts.set(id, amountInCents)
    }

    const isBanned = this.read(`communityBans/${this.groupId}/${name}`) !== null
    const isUpcoming = !this.isOver() && this.event?.canceled !== true
    const hasBannedPlace = isBanned && isUpcoming && this.isGoing(name) && !this.isHost(name)
    this.check('a banned user has no place at an upcoming event', !hasBannedPlace, details)

    const typeId = this.getAttendance(name).registrationTypeId ?? ''
    const isPriced = Boolean(this.event?.registrationTypes?.[typeId]?.priceInCents)
    if (!hasPlace || !isPriced || isFree) return
    this.check('a guest only gets a paid place through the checkout', quote !== undefined, details)
    // Guests of an event that is moved to an earlier date can be charged a day later.
    const isDue = this.start + 2 * DAY < clock.time && !isLate && this.getQuotedPrice(name) > 0
    const isSettled = paid > 0 || debts.length > 0
    this.check('after the event, a guest has paid or has a debt', !isDue || isSettled, details)
  }

  private checkNotifications(name: string) {
    const {hasDeletedAccount, quote} = this.guest(name)
    const isGoing = this.isGoing(name)
    const isRemoved =
      this.registeredNames.has(name) && !isGoing && name !== this.buyer && !hasDeletedAccount
    const notification = this.findNotification(name, /no longer registered|was canceled/)
    const isNotified = !isRemoved || this.isOver() || notification !== undefined
    this.check('a guest removed by others is notified', isNotified, name)
    const isCanceled = this.event?.canceled === true
    // Hosts without a ticket aren't guests.
    const hasTicket = isGoing && this.getAttendance(name).registrationTypeId !== undefined
    if (hasTicket && !isCanceled) this.registeredNames.add(name)
    else this.registeredNames.delete(name)

    if (!isGoing || quote || isCanceled || this.isHost(name) || this.isOver()) return
    const price = this.getShownPrice(name)
    this.check(
      'the guest list shows no price for a free place',
      price === 0,
      `${name}: ${formatCents(price)}`,
    )
  }

  /** Checks that guests have read when and where the event takes place before it starts. */
  private checkKnownFacts(placed: string[]) {
    const time = {hour: 'numeric', minute: '2-digit', timeZone: 'UTC'} as const
    const start = new Date(this.start).toLocaleTimeString('en-US', time)
    const facts = [start, this.event?.location ?? '']
    const hasJustStarted = this.checkedAt < this.start && this.start <= clock.time
    this.checkedAt = clock.time
    for (const name of guestNames) {
      const {hasDeletedAccount, knownFacts, leftGroupAt} = this.guest(name)
      const news = facts.filter(fact => this.findNotification(name, new RegExp(fact)))
      // Hosts who add a guest also tell them.
      const isTold = name === this.buyer || knownFacts.size === 0
      for (const fact of isTold ? facts : news) knownFacts.add(fact)
      if (!this.isGoing(name)) knownFacts.clear()
      const isReminded =
        placed.includes(name) && !this.isHost(name) && !hasDeletedAccount && !leftGroupAt
      if (!hasJustStarted || !isReminded || this.getAttendance(name).checkedIn) continue
      const isKnown = facts.every(fact => knownFacts.has(fact))
      this.check('guests know when and where the event starts', isKnown, `${name}: ${facts.join()}`)
    }
  }

  /** The price that hosts see in the guest list. */
  private getShownPrice(name: string) {
    const type = this.event?.registrationTypes?.[this.getAttendance(name).registrationTypeId ?? '']
    const {
      discountPercent = 0,
      priceInCents = type?.priceInCents ?? 0,
      status,
    } = this.readShownPayment(name) ?? {}
    return type?.priceInCents && status !== 'paid'
      ? Math.round(priceInCents * (1 - discountPercent))
      : 0
  }

  /** Compares the payments that the group, its hosts and the guests see with those at the provider. */
  private checkPaymentLists() {
    const total = (path: string) =>
      sum(this.list<Payment>(path).map(({amountInCents}) => amountInCents))
    const paidTotal = sum(guestNames.map(name => this.sumPayments(name)))
    const shownToGroup = total(`stripe/communityPayments/${this.groupId}`)
    const details = `shown ${formatCents(shownToGroup)}, paid ${formatCents(paidTotal)}`
    this.check('the group’s payments match the provider’s', shownToGroup === paidTotal, details)
    for (const name of guestNames.filter(each => !this.guest(each).hasDeletedAccount)) {
      const paid = this.sumPayments(name)
      const listed = total(`stripe/userPayments/${name}`)
      const difference = `${name} sees ${formatCents(listed)}, paid ${formatCents(paid)}`
      this.check('“My Payments” match the provider’s', listed === paid, difference)
      const shown = this.readShownPayment(name)
      if (shown?.status !== 'paid') continue
      const prices = [shown, ...Object.values(shown.guestPrices ?? {})]
      const shownTotal = sum([shown.feeInCents ?? 0, ...prices.map(each => each.priceInCents ?? 0)])
      const totals = `shown ${formatCents(shownTotal)}, paid ${formatCents(paid)} by ${name}`
      this.check('the guest list shows what a guest has paid', shownTotal === paid, totals)
      const {fee = Infinity} = this.guest(name).quote ?? {}
      const isFee = (shown.feeInCents ?? 0) <= fee
      this.check(
        'the guest list shows no more than the quoted fee',
        isFee,
        `${name}: ${formatCents(shown.feeInCents ?? 0)}`,
      )
    }
  }
}
