/*
 * Checks, each time watch is called, that charges, refunds, debts, notices and lists about one
 * event agree with what its guests were told. It first brings the record of each guest up to date,
 * then judges payments whose status has changed, then each guest’s money and messages, and last
 * the totals. The sets and maps here hold what the previous call saw, so changes show up only by
 * comparison, and the order within watch matters. What a guest was told lives in the inherited
 * guest records, which the follow methods amend.
 */
import {DAY, MINUTE} from '../durations.ts'
import {findIntents, readPaymentMethod} from '../payments/provider/provider.ts'
import type {Intent} from '../payments/provider/provider.ts'
import {findLastDay} from './eventCheckout.ts'
import {EventScene, guestNames} from './EventScene.ts'
import {clock} from './histories.ts'

type Payment = {amountInCents: number}

const sum = (amounts: number[]) => amounts.reduce((total, amount) => total + amount, 0)
/**
 * For messages alone: 1250 becomes $12.5.
 */
const money = (cents: number) => `$${cents / 100}`

/** What people were told about an event, against what stands there now and by the provider's own books. */
export class WatchedEvent extends EventScene {
  /** what My Payments ask for */
  private readonly debts = new Map<string, number>()
  /**
   * Who had a ticket at the last look; judgeWords finds from it who has dropped off since.
   */
  private readonly coming = new Set<string>()
  /**
   * Who had a debt at the last look, so that wasSpared can notice when it has vanished.
   */
  private readonly owing = new Set<string>()
  /**
   * The last status seen of each intent, so that a change is judged once and not at each call.
   */
  private readonly statuses = new Map<string, string>()

  watch() {
    // Asked before start is replaced, since a new date can turn an event that was over into a
    // coming one. If the event is gone, the last known start stays.
    const wasOver = this.isOver()
    this.start = this.event?.timestamp ?? this.start
    if (wasOver && !this.isOver()) this.noteNewDate()
    const placed = this.event && !this.event.canceled ? this.listPlaced() : []
    // All guests are followed before any charge is judged, because judgeCharge reads isLate, told
    // and the times noted here.
    for (const name of guestNames) this.follow(name, placed.includes(name))
    const refunded = new Set<string>()
    for (const intent of this.intents) {
      // An intent that is new here has no status noted, so one that has already succeeded is still
      // judged.
      if (this.statuses.get(intent.id) === intent.status) continue
      this.statuses.set(intent.id, intent.status)
      if (intent.status === 'succeeded') this.judgeCharge(intent, placed)
      if (intent.status === 'refunded') refunded.add(String(intent.purpose?.userId))
    }
    for (const name of guestNames) {
      const isTold = this.findNotice(name, /payment is refunded/) !== undefined
      // The buyer of this step and whoever is gone needn’t be told of a refund.
      const isOwnDoing = name === this.buyer || this.guest(name).isGone
      this.promise('who reads of a refund gets one', !isTold || refunded.has(name), name)
      const hears = isTold || isOwnDoing || !refunded.has(name)
      this.promise('who gets a refund hears of it', hears, name)
      // Has to follow the charges: it overwrites the debts, and judgeCharge needs them as they
      // stood at the last look.
      this.judgeGuest(name, placed.includes(name))
      this.judgeWords(name)
    }
    this.judgeBooks()
    // The excuse of being the buyer lasts for one call.
    this.buyer = ''
  }

  /**
   * Intents without an amount, which charge nothing, are left out, as are payments for something
   * other than an event.
   */
  private get intents() {
    return findIntents(
      this.world.database,
      ({amount, purpose}) => amount !== undefined && purpose?.eventId !== undefined,
    )
  }
  /**
   * A payment whose status has turned to 'refunded' no longer counts.
   */
  private paidBy(name: string) {
    const own = this.intents.filter(
      ({purpose, status}) => purpose?.userId === name && status === 'succeeded',
    )
    return sum(own.map(({amount = 0}) => amount))
  }

  /** A ticket that has been made free since is shown as free. */
  private priceTold(name: string) {
    const {told} = this.guest(name)
    if (!told) return 0
    const ticket = this.event?.registrationTypes?.[this.answerOf(name).registrationTypeId ?? '']
    const isFree = told.ticket?.priceInCents && !ticket?.priceInCents
    const areFree = told.ticket?.guestSettings?.priceInCents && !ticket?.guestSettings?.priceInCents
    // Counts the guests in the present answer, so taking one off lowers the price.
    const guestIds = areFree ? [] : Object.keys(this.answerOf(name).guests ?? {})
    const price = (isFree ? 0 : told.own) + sum(guestIds.map(id => told.guests[id] ?? 0))
    // Told 2000 for oneself, 500 for a guest and a fee of 100, the price is 2600. If one’s own
    // ticket becomes free it is 600; if both do it is 0, and the fee falls away too.
    return price && price + told.fee
  }

  /** What is free on the day of billing stays so. */
  private wasSpared(name: string) {
    const {told, wasPlaced} = this.guest(name)
    if (!told || !wasPlaced || this.priceTold(name) > 0 || this.paidBy(name) > 0) return false
    // What a card refused is still owed for an event that is over.
    if (this.isOver() && this.debtsOf(name).length > 0) return false
    // A debt is forgotten as soon as there is nothing to pay.
    if (this.owing.has(name) && this.debtsOf(name).length === 0) return true
    // The first day promised counts if it isn’t after the present start, otherwise the latest one.
    // With promised on day 10 and a last day of 11, the guest is spared from day 11 on.
    const promised = told.firstUntil <= this.start ? told.firstUntil : told.until
    return Math.max(promised, findLastDay(this)) <= clock.time
  }

  private noteNewDate() {
    for (const name of guestNames) {
      const guest = this.guest(name)
      guest.isLate = false
      // Only those whose day had passed are marked; judgeCharge then wants a notice sent since
      // this moment before they are charged.
      if (guest.told && guest.told.until <= clock.time) guest.redatedAt = clock.time
    }
  }

  private follow(name: string, hasPlace: boolean) {
    const guest = this.guest(name)
    // Renewed at each look while they host, so it ends up as the last time they were seen as a
    // host.
    if (this.isHost(name)) guest.hostedAt = clock.time
    // Somebody who was told no price and didn’t buy just now has a place for free. The reset
    // further down clears this again for those who aren’t coming.
    if (this.isHost(name) || (!guest.told && name !== this.buyer)) guest.isFree = true
    if (!hasPlace && !this.isHost(name)) guest.placedSince = 0
    else if (guest.placedSince === 0) {
      guest.placedSince = clock.time
      // A place got once the event has started makes a guest late, unless they bought it
      // themselves. An earlier true is kept.
      guest.isLate ||= this.start <= clock.time && name !== this.buyer
    }
    if (
      this.findNotice(name, /only if you are checked in|waitlist now\. Your payment is refunded/)
    ) {
      guest.isLate = true
    }
    // Zero means in the group. Otherwise the first moment seen outside is kept, and warnings are
    // looked for from then on.
    if (this.read(`communityMembers/${this.groupId}/${name}`)) guest.outsideSince = 0
    else if (guest.outsideSince === 0) guest.outsideSince = clock.time
    // Whoever is taken off after the end, and put back, has still paid.
    const staysPaid = this.isOver() && this.paidBy(name) > 0
    if (!this.isComing(name) && !staysPaid) {
      Object.assign(guest, {isFree: false, isLate: false, told: undefined})
    }
    this.followDay(name)
    // Frozen when the event ends, so it keeps the last state before that. It must be set before
    // wasSpared reads it.
    if (!this.isOver()) guest.wasPlaced = hasPlace && !this.isHost(name)
    if (hasPlace && this.wasSpared(name)) Object.assign(guest, {isFree: true, told: undefined})
  }

  /** An event that was moved to an earlier day leaves people another one. */
  private followDay(name: string) {
    const {told} = this.guest(name)
    const news = this.findNotice(name, /refund before|keep your place.* charged on/) ?? ''
    // From a text ending in “charged on Friday, June 2.” this takes “June 2”. Without such a day
    // nothing changes.
    const [, day] = /(?:refund before|charged on) \w+, (.*?)(?:, unless|\.$)/.exec(news) ?? []
    if (!day || !told) return
    const year = new Date(clock.time).getUTCFullYear()
    // The text names no year, so the clock’s is put after the day: “June 2” becomes “June 2, 2030”
    // in 2030.
    const until = Date.parse(day.replace(/^\w+ \d+/, `$&, ${year}`))
    // Whoever leaves the group reads again what they know.
    const isKnown = /no longer in the group/.test(news)
    // A new day may be earlier than the one told only if it leaves a full day from now. If
    // told.until is 0 there is nothing to compare with, and that day alone counts.
    const least = isKnown ? told.until : Math.min(told.until || Infinity, clock.time + DAY)
    const hasTime = until >= least - MINUTE
    this.promise('whose event is moved earlier has one more day to cancel', hasTime, news)
    // Changed after the check, so that the next charge is held against the newest day.
    told.until = until
  }

  private judgeCharge(intent: Intent, placed: string[]) {
    const {capturesLater, currency, paymentMethodId = '', purpose} = intent
    const name = String(purpose?.userId)
    const {hostedAt, isGone, isLate, outsideSince, redatedAt, told} = this.guest(name)
    // Present if this payment was past due at the last look. Its amount then replaces the price
    // told, and the checks after the first are skipped.
    const debt = this.debts.get(String(purpose?.paymentId))
    // The paid sum already includes this intent, so several payments are judged together.
    const [paid, expected] = [this.paidBy(name), debt ?? this.priceTold(name)]
    const fact = `${name} paid ${money(paid)}, and was told ${money(expected)}`
    this.promise('nobody pays more than they were told', paid <= expected, fact)
    if (debt !== undefined) return
    // The fee may be missing: told 2600 with a fee of 100, anything from 2500 passes here, and the
    // promise above sets the upper limit.
    const isAll = paid >= expected - (told?.fee ?? 0)
    this.promise('who is charged pays all that they were told', isAll, fact)
    const coins = `${name} read ${told?.currency}, and paid ${currency}`
    this.promise('people pay in the money that they read', currency === told?.currency, coins)
    this.promise('who has no place isn’t charged', placed.includes(name), fact)
    // Being there is what they pay for by then, and no day.
    const isDue = isLate || clock.time >= (told?.until ?? 0)
    this.promise('nobody is charged before the day they were told', isDue, fact)
    // What follows is about charges that come without the guest doing anything.
    if (name === this.buyer) return
    const isAttached = readPaymentMethod(this.world.database, paymentMethodId)?.customerId
    const isWarned =
      !outsideSince ||
      isGone ||
      this.findNotice(
        name,
        /keep your place|still on the waitlist|charged again|only if you are checked in|unless you cancel/,
        outsideSince,
      )
    this.promise('whoever deleted their account isn’t charged', !isGone || this.isOver(), fact)
    const isUsable = Boolean(isAttached || capturesLater || isGone)
    this.promise('a card that was replaced isn’t charged', isUsable, fact)
    // A late guest may be charged only once checked in.
    const hadPlace = !isLate || this.answerOf(name).checkedIn === true
    this.promise('a place got after the start isn’t charged by itself', hadPlace, fact)
    // Whoever was checked in before they lost a place reads with the next one that this counts.
    const news = /new date|card is charged|charged again|only if you are checked in/
    const hears = !hostedAt || this.findNotice(name, /card is charged|charged again/, hostedAt)
    this.promise('who hosts no more hears before they are charged', Boolean(hears), fact)
    const hasDate = !redatedAt || this.findNotice(name, news, redatedAt)
    this.promise('a new date after the end charges nobody unasked', Boolean(hasDate), fact)
    this.promise('who has left the group hears before they are charged', Boolean(isWarned), fact)
  }

  private judgeGuest(name: string, hasPlace: boolean) {
    const {isFree, isLate, placedSince, told} = this.guest(name)
    const paid = this.paidBy(name)
    const debts = this.debtsOf(name)
    const fact = `${name} has paid ${money(paid)} and owes ${debts.length} times`
    // For an event that is over, what was paid stays paid.
    const keepsMoney = placedSince > 0 || this.isOver()
    this.promise('who loses their place gets their money back', keepsMoney || paid === 0, fact)
    this.promise('who has no place owes nothing', keepsMoney || debts.length === 0, fact)
    // One open debt is allowed while nothing is paid, and none after that.
    const isOnce = debts.length <= (paid ? 0 : 1)
    this.promise('nobody owes twice, or what they have paid', isOnce, fact)
    // Has to be asked before the loop below records the ids. Older debts are left out, since a
    // card may have been saved after they arose.
    const isNew = debts.some(({id}) => !this.debts.has(id))
    const isCovered = isNew && this.hasWorkingCard(name)
    this.promise('who has a working saved card is not past due', !isCovered, fact)
    if (debts.length > 0) this.owing.add(name)
    else this.owing.delete(name)
    for (const {amountInCents, id} of debts) {
      // Once the event is over, it stays what it was.
      const most = (this.isOver() && this.debts.get(id)) || this.priceTold(name)
      const words = `${name} owes ${money(amountInCents)}, not ${money(most)}`
      this.promise('nobody owes more than they were told', amountInCents <= most, words)
      // Once the event is over, this amount is the limit for the same debt at the next look.
      this.debts.set(id, amountInCents)
    }

    const isBanned = this.read(`communityBans/${this.groupId}/${name}`) !== null
    const isAhead = !this.isOver() && this.event?.canceled !== true
    const isShutOut = isBanned && isAhead && this.isComing(name) && !this.isHost(name)
    this.promise('who is banned has no place at a coming event', !isShutOut, fact)

    const typeId = this.answerOf(name).registrationTypeId ?? ''
    const isPriced = Boolean(this.event?.registrationTypes?.[typeId]?.priceInCents)
    if (!hasPlace || !isPriced || isFree) return
    this.promise('who has a paid place has paid, or there is a reason', told !== undefined, fact)
    // An event that was moved to this moment charges a day later.
    const isDue = this.start + 2 * DAY < clock.time && !isLate && this.priceTold(name) > 0
    const isSettled = paid > 0 || debts.length > 0
    this.promise('who had a place has paid, or owes it', !isDue || isSettled, fact)
  }

  private judgeWords(name: string) {
    const {isGone, told} = this.guest(name)
    const isComing = this.isComing(name)
    // Nobody is owed a message if they took themselves off as the buyer, or are gone.
    const isLost = this.coming.has(name) && !isComing && name !== this.buyer && !isGone
    const news = this.findNotice(name, /no longer registered|was canceled/)
    const isTold = !isLost || this.isOver() || news !== undefined
    this.promise('who is taken off the list hears of it', isTold, name)
    const isCanceled = this.event?.canceled === true
    // Hosts without a ticket are at it as hosts alone.
    const hasTicket = isComing && this.answerOf(name).registrationTypeId !== undefined
    if (hasTicket && !isCanceled) this.coming.add(name)
    else this.coming.delete(name)

    // What remains are guests who come without having been told a price, so hosts should see none
    // beside them.
    if (!isComing || told || isCanceled || this.isHost(name) || this.isOver()) return
    const price = this.priceShown(name)
    this.promise(
      'hosts read no price beside who owes nothing',
      price === 0,
      `${name}: ${money(price)}`,
    )
  }

  /** What stands beside a name in the list of those who come. */
  private priceShown(name: string) {
    const type = this.event?.registrationTypes?.[this.answerOf(name).registrationTypeId ?? '']
    const {
      discountPercent = 0,
      priceInCents = type?.priceInCents ?? 0,
      status,
    } = this.shownFor(name) ?? {}
    // A price of 2000 with a discountPercent of 0.25 shows as 1500. The discount is a fraction,
    // not a number out of a hundred.
    return type?.priceInCents && status !== 'paid'
      ? Math.round(priceInCents * (1 - discountPercent))
      : 0
  }

  /** The lists of both sides, and what hosts read beside each name, say what the provider says. */
  private judgeBooks() {
    const total = (path: string) =>
      sum(this.list<Payment>(path).map(({amountInCents}) => amountInCents))
    const taken = sum(guestNames.map(name => this.paidBy(name)))
    const shownToGroup = total(`stripe/communityPayments/${this.groupId}`)
    const fact = `${money(shownToGroup)}, not ${money(taken)}`
    this.promise('the group’s total is the provider’s', shownToGroup === taken, fact)
    // People who are gone still count in the group’s total above, but have no list of their own to
    // compare.
    for (const name of guestNames.filter(each => !this.guest(each).isGone)) {
      const paid = this.paidBy(name)
      const listed = total(`stripe/userPayments/${name}`)
      const difference = `${name} reads ${money(listed)}, and has paid ${money(paid)}`
      this.promise('My Payments are the provider’s', listed === paid, difference)
      const shown = this.shownFor(name)
      if (shown?.status !== 'paid') continue
      // The shown record carries the guest’s own price, so it stands first among the prices: 2000,
      // 500 for a guest and a fee of 100 read as 2600.
      const prices = [shown, ...Object.values(shown.guestPrices ?? {})]
      const read = sum([shown.feeInCents ?? 0, ...prices.map(each => each.priceInCents ?? 0)])
      const words = `${money(read)}, not ${money(paid)}, for ${name}`
      this.promise('hosts read what somebody has paid', read === paid, words)
      // If no price was told there is no fee to compare with, and Infinity lets the check pass.
      const {fee = Infinity} = this.guest(name).told ?? {}
      const isFee = (shown.feeInCents ?? 0) <= fee
      this.promise('no price is read as a fee', isFee, `${name}: ${money(shown.feeInCents ?? 0)}`)
    }
  }
}
