import {DAY, HOUR} from '../durations.ts'
import type {Attendance, EventRecord, RegistrationType} from '../events/eventRecords.ts'
import type {EventPayment} from '../events/prices.ts'
import {sendDueReminders} from '../notifications/reminders.ts'
import {processEventPayments} from '../payments/eventPayments.ts'
import {isOpen} from '../payments/charges.ts'
import {authenticateIntent, cancelIntent, findIntents} from '../payments/provider/provider.ts'
import {clock} from './findViolations.ts'
import {SimulatedWorld} from './SimulatedWorld.ts'
import type {Card} from './SimulatedWorld.ts'

const morning = Date.UTC(2030, 0, 7, 9)

/** The leaders of the group that holds the event, and of a second group that can co-host it. */
export const [host, otherLeader] = ['Hana', 'Ivo']
/** Two members of the first group, one of the second, and one of neither. */
export const guestNames = ['Ann', 'Ben', 'Cem', 'Dia']

/** The terms that a guest saw at the checkout, updated by later notifications. */
export type Quote = {
  /** the id of the ticket */
  typeId: string
  currency: string
  fee: number
  /** the agreed deadline, which applies again if an event is moved to an earlier date and back */
  originalCancelUntil: number
  /** the price of each additional guest; those added by hosts are free */
  guests: Record<string, number>
  ticketPrice: number
  ticket?: RegistrationType
  /** when the user is charged, and can no longer cancel */
  cancelUntil: number
}
/** An open checkout screen, with the data that “Purchase” sends. */
export type Checkout = {
  intentId: string
  isSetup: boolean
  party: {guests: Record<string, object | null>; registrationTypeId: string}
  paymentMethodId: string
  secret: string
  quote: Quote
}

class Guest {
  /** a checkout that waits for 3-D Secure */
  pendingAuthentication?: Checkout
  lastHostedAt?: number
  /** The place is free, because a host added the guest or the price was 0. */
  isFree = false
  hasDeletedAccount = false
  /** the start times and places that the guest has read on the event’s page or in notifications */
  readonly knownFacts = new Set<string>()
  /** The guest got a place, or lost a paid one, after the event began, and only pays if checked in. */
  isLate = false
  /** the payment intent of the last loaded checkout, on either phone */
  lastShownIntentId = ''
  /** 0 for members, undefined for users who never were in the group */
  leftGroupAt?: number
  /** the open checkouts on the user's two phones */
  readonly checkouts: (Checkout | undefined)[] = []
  /** since when the guest has a place; 0 without one */
  placedSince = 0
  /** The guest had a place, and wasn't a host, when last checked before the event's end. */
  wasPlaced = false
  /** when an event that was over got a new date, if the guest could no longer cancel */
  rescheduledAt?: number
  quote?: Quote
}

/** A back end with one paid event, and what its guests have been told. */
export abstract class EventState extends SimulatedWorld {
  /** the user who registers or pays in the current step */
  buyer = ''
  eventId = ''
  readonly groups: string[] = []
  /** the start time, even after the event is deleted */
  start = Infinity
  private changes = 0
  private readonly guests = new Map(guestNames.map(name => [name, new Guest()]))

  constructor() {
    super(morning)
    this.world.database.onChange(() => (this.changes += 1))
  }

  abstract checkInvariants(): void

  async open() {
    for (const name of [host, otherLeader, ...guestNames]) this.addUser(name)
    for (const leader of [host, otherLeader]) {
      const {result} = await this.call<{communityId: string}>(leader, 'community-createCommunity', {
        name: 'Walkers',
      })
      const groupId = result?.communityId ?? ''
      this.groups.push(groupId)
      this.write({[`stripe/communityToAccountMap/${groupId}`]: `acct_${leader}`})
    }
    await this.join('Ann')
    await this.join('Ben')
    await this.join('Cem', this.groups[1])
    for (const name of ['Ann', 'Dia']) await this.saveCard(name, 'a valid card')
    const ticket = {guestSettings: {max: 3, priceInCents: 500}, order: 1, priceInCents: 1000}
    const vip = {cap: 2, guestSettings: {max: 1, priceInCents: 3000}, order: 2, priceInCents: 3000}
    const event: EventRecord = {
      absorbFees: false,
      billingCutoffHours: 24,
      communityId: this.groupId,
      currency: 'usd',
      name: 'Walk',
      registrationTypes: {free: {}, ticket, vip},
      timestamp: clock.time + 8 * DAY,
      timezone: 'UTC',
    }
    this.eventId = (await this.call<string>(host, 'events-createEvent', {event})).result ?? ''
  }

  guest(name: string) {
    const guest = this.guests.get(name)
    if (!guest) throw new Error(`${name} isn’t a guest`)
    return guest
  }

  /** Calls a callable as a user. Fails after they have deleted their account. */
  async callAs<Result>(name: string, callable: string, data: object = {}) {
    if (this.guests.get(name)?.hasDeletedAccount) return {error: 'signed out'}
    return this.call<Result>(name, callable, {eventId: this.eventId, ...data})
  }
  join(name: string, communityId = this.groupId) {
    return this.callAs(name, 'members-joinCommunity', {communityId})
  }
  /** Saves a card in “My Payments”. */
  async saveCard(name: string, card: Card) {
    const {result} = await this.callAs<{setupIntentClientSecret: string}>(
      name,
      'stripe-createSetupIntent',
    )
    if (!result) return
    const intent = this.confirm(result.setupIntentClientSecret, this.createCard(card))
    authenticateIntent(this.world.database, intent, true)
  }
  updateEvent(updates: EventRecord | Record<string, unknown>) {
    return this.callAs(host, 'api-update', {type: 'event', updates})
  }
  sendRsvp(
    name: string,
    rsvpStatus: string,
    {by = name, ...party}: {by?: string; guests?: object; registrationTypeId?: string} = {},
  ) {
    if (by === name) this.buyer = name
    const result = {registrationTypeId: '', rsvpStatus, userId: name, ...party}
    return this.callAs(by, 'events-updateOneRsvp', result)
  }

  get groupId() {
    return this.groups[0] ?? ''
  }
  get event() {
    return this.read<EventRecord>(`events/v2/${this.eventId}`)
  }
  isOver() {
    return this.start + 3 * HOUR <= clock.time
  }
  isHost(name: string) {
    return this.event?.hostUserIds?.[name] === true
  }
  getAttendance(name: string) {
    return this.read<Attendance>(`eventAttendance/v2/${this.eventId}/${name}`) ?? {}
  }
  isGoing(name: string) {
    return this.getAttendance(name).going === 'yes'
  }
  countGuests(name: string) {
    return Object.keys(this.getAttendance(name).guests ?? {}).length
  }
  listDebts(name: string) {
    return this.list<{amountInCents: number; id: string}>(`stripe/incompletePayments/${name}`)
  }
  /** Cancels the user's debt in Stripe's dashboard. */
  cancelDebt(name: string) {
    const {database} = this.world
    const [debt] = findIntents(
      database,
      intent =>
        intent.purpose?.userId === name && intent.purpose.isCharge === true && isOpen(intent),
    )
    return debt && cancelIntent(database, debt)
  }
  /** the payment that hosts see in the guest list */
  readShownPayment(name: string) {
    return this.read<EventPayment>(`stripe/eventPayments/${this.groupId}/${this.eventId}/${name}`)
  }
  /** Whether the guest doesn't have to pay for a place, even if others do. */
  hasFreePlace(name: string) {
    const role = `communityRoles/${this.groupId}/${name}/benefits`
    const isFreeByRole = this.read(`${role}/eventDiscountPercent`) === 1
    const {priceInCents, status} = this.readShownPayment(name) ?? {}
    // The status "paid" can be from an earlier date of the event.
    return isFreeByRole || this.isHost(name) || priceInCents === 0 || status === 'paid'
  }

  /** Assigns places in the order of registration. The first party that doesn't fit blocks all later ones. */
  listGuestsWithPlace() {
    const since = (name: string) => this.getAttendance(name).timestampLastModified ?? 0
    const queue = guestNames
      .filter(name => this.isGoing(name) && !this.isHost(name))
      .toSorted((one, other) => since(one) - since(other) || (one < other ? -1 : 1))
    let left = this.event?.attendanceCapacity ?? Infinity
    const waiting = queue.findIndex(name => (left -= 1 + this.countGuests(name)) < 0)
    return waiting < 0 ? queue : queue.slice(0, waiting)
  }

  /** Runs the scheduled payments twice, because the second run completes charges of the first. Sends reminders. */
  processPayments() {
    const {changes} = this
    processEventPayments(this.world)
    processEventPayments(this.world)
    sendDueReminders(this.world)
    if (changes !== this.changes) this.checkInvariants()
  }

  passTime(hours: number) {
    for (let left = hours; left > 0; left -= 1) {
      clock.time += Math.min(1, left) * HOUR
      this.processPayments()
    }
  }
}
