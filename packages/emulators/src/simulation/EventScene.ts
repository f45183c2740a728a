import {DAY, HOUR} from '../durations.ts'
import type {Attendance, EventRecord, RegistrationType} from '../events/eventRecords.ts'
import type {EventPayment} from '../events/prices.ts'
import {processEventPayments} from '../payments/eventPayments.ts'
import {authenticateIntent} from '../payments/provider/provider.ts'
import {clock} from './histories.ts'
import {SimulatedWorld} from './SimulatedWorld.ts'
import type {Card} from './SimulatedWorld.ts'

const morning = Date.UTC(2030, 0, 7, 9)

/** The leaders of the group that holds the event, and of another one that may hold it too. */
export const [host, otherLeader] = ['Hana', 'Ivo']
/** Two members of the first group, one of the second, and a stranger. */
export const guestNames = ['Ann', 'Ben', 'Cem', 'Dia']

/** What somebody read when they paid, and in notices since. `until` then they can cancel. */
export type Told = {
  /** the ticket that they agreed to pay for */
  typeId: string
  currency: string
  fee: number
  /** which holds again once an event that had come earlier is moved back */
  firstUntil: number
  /** the price of each guest; whom hosts put in costs nothing */
  guests: Record<string, number>
  own: number
  ticket?: RegistrationType
  until: number
}
/** A total on the screen of a phone, with all that a press on “Purchase” sends. */
export type Reading = {
  intentId: string
  isSetup: boolean
  party: {guests: Record<string, object | null>; registrationTypeId: string}
  paymentMethodId: string
  secret: string
  told: Told
}

class Guest {
  /** the bank's question that they left open */
  asked?: Reading
  /** when they hosted last */
  hostedAt?: number
  /** They need not pay: hosts let them in, or it cost them nothing. */
  isFree = false
  isGone = false
  /** They got a place, or lost a paid one, once the event had begun: they pay if they are there. */
  isLate = false
  /** the total that they read last, on whichever phone */
  lastRead = ''
  /** 0 for members, nothing for strangers */
  outsideSince?: number
  /** the checkouts that are open on their two phones */
  readonly phones: (Reading | undefined)[] = []
  placedSince = 0
  /** Who waits for a place, or hosts, when the event ends hears what another date costs. */
  wasPlaced = false
  /** The event was over, and they had not been charged; then it got another date. */
  redatedAt?: number
  told?: Told
}

/** One paid event, and what its guests know of it. */
export abstract class EventScene extends SimulatedWorld {
  /** Who pays in this step, and so expects to be charged. */
  buyer = ''
  eventId = ''
  readonly groups: string[] = []
  /** also of an event that is deleted by now */
  start = Infinity
  private changes = 0
  private readonly guests = new Map(guestNames.map(name => [name, new Guest()]))

  constructor() {
    super(morning)
    this.world.database.onChange(() => (this.changes += 1))
  }

  abstract watch(): void

  async open() {
    for (const name of [host, otherLeader, ...guestNames]) this.addPerson(name)
    for (const leader of [host, otherLeader]) {
      const {answer} = await this.call<{communityId: string}>(leader, 'community-createCommunity', {
        name: 'Walkers',
      })
      const groupId = answer?.communityId ?? ''
      this.groups.push(groupId)
      this.write({[`stripe/communityToAccountMap/${groupId}`]: `acct_${leader}`})
    }
    await this.join('Ann')
    await this.join('Ben')
    await this.join('Cem', this.groups[1])
    for (const name of ['Ann', 'Dia']) await this.saveCard(name, 'a good card')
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
    this.eventId = (await this.call<string>(host, 'events-createEvent', {event})).answer ?? ''
  }

  guest(name: string) {
    const guest = this.guests.get(name)
    if (!guest) throw new Error(`${name} is no guest`)
    return guest
  }

  /** Whose account is gone does nothing more. */
  async act<Answer>(name: string, callable: string, data: object = {}) {
    if (this.guests.get(name)?.isGone) return {refused: 'signed out'}
    return this.call<Answer>(name, callable, {eventId: this.eventId, ...data})
  }
  join(name: string, communityId = this.groupId) {
    return this.act(name, 'members-joinCommunity', {communityId})
  }
  /** in My Payments */
  async saveCard(name: string, card: Card) {
    const {answer} = await this.act<{setupIntentClientSecret: string}>(
      name,
      'stripe-createSetupIntent',
    )
    if (!answer) return
    const intent = this.confirm(answer.setupIntentClientSecret, this.newCard(card))
    authenticateIntent(this.world.database, intent, true)
  }
  edit(updates: EventRecord | Record<string, unknown>) {
    return this.act(host, 'api-update', {type: 'event', updates})
  }
  answer(
    name: string,
    rsvpStatus: string,
    {by = name, ...party}: {by?: string; guests?: object; registrationTypeId?: string} = {},
  ) {
    if (by === name) this.buyer = name
    const answer = {registrationTypeId: '', rsvpStatus, userId: name, ...party}
    return this.act(by, 'events-updateOneRsvp', answer)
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
  answerOf(name: string) {
    return this.read<Attendance>(`eventAttendance/v2/${this.eventId}/${name}`) ?? {}
  }
  isComing(name: string) {
    return this.answerOf(name).going === 'yes'
  }
  countGuests(name: string) {
    return Object.keys(this.answerOf(name).guests ?? {}).length
  }
  debtsOf(name: string) {
    return this.list<{amountInCents: number; id: string}>(`stripe/incompletePayments/${name}`)
  }
  /** what hosts read beside a name */
  shownFor(name: string) {
    return this.read<EventPayment>(`stripe/eventPayments/${this.groupId}/${this.eventId}/${name}`)
  }
  /** Their place costs them nothing, whatever it costs others. */
  isSpared(name: string) {
    const role = `communityRoles/${this.groupId}/${name}/benefits`
    const isFreeByRole = this.read(`${role}/eventDiscountPercent`) === 1
    const {priceInCents, status} = this.shownFor(name) ?? {}
    // They may have paid for an earlier date.
    return isFreeByRole || this.isHost(name) || priceInCents === 0 || status === 'paid'
  }

  /** Parties are served in their order; the first that doesn't fit keeps all after it waiting. */
  listPlaced() {
    const since = (name: string) => this.answerOf(name).timestampLastModified ?? 0
    const queue = guestNames
      .filter(name => this.isComing(name) && !this.isHost(name))
      .toSorted((one, other) => since(one) - since(other) || (one < other ? -1 : 1))
    let left = this.event?.attendanceCapacity ?? Infinity
    const waiting = queue.findIndex(name => (left -= 1 + this.countGuests(name)) < 0)
    return waiting < 0 ? queue : queue.slice(0, waiting)
  }

  /** What happens by itself, twice: the second run closes what the first charged. */
  catchUp() {
    const {changes} = this
    processEventPayments(this.world)
    processEventPayments(this.world)
    if (changes !== this.changes) this.watch()
  }

  pass(hours: number) {
    for (let left = hours; left > 0; left -= 1) {
      clock.time += Math.min(1, left) * HOUR
      this.catchUp()
    }
  }
}
