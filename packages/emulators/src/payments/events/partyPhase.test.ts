/*
 * Checks which phase `findPartyPhase` returns for a party, one table row per case. Each row
 * overrides a few facts of a base party that has a place, a saved card and a price of 1000. Many
 * rows meet the conditions of several phases at once, so they also pin down the order of the
 * checks.
 */
import {findPartyPhase} from './partyPhase.ts'
import type {PartyFacts, PartyPhase} from './partyPhase.ts'

/**
 * The times are plain numbers that only need the right order: the billing day 90 comes before the
 * start at 100 and the end at 103. `findPartyPhase` doesn't get the start or end, so the flags
 * have to be set to match `now`.
 */
const [start, end] = [100, 103]

/** A user with a place and a saved card, before the billing day. */
const party: PartyFacts = {
  billedAt: 90,
  hasAccount: true,
  hasPlace: true,
  isCheckedIn: false,
  isClosed: false,
  isHost: false,
  isLate: false,
  isOver: false,
  isRegistered: true,
  now: 50,
  paymentState: 'cardSaved',
  priceInCents: 1000,
}
/**
 * At 104 the billing day 90 has passed too, which is why an unpaid place is still `due` here and
 * not `closing`.
 */
const over = {isOver: true, now: end + 1}
/**
 * Both flags are needed: `isClosed` without `isOver` means that the event got a new date, which
 * gives `reopened`.
 */
const closed = {...over, isClosed: true}
/**
 * At 101 the party is already billed, so check-in alone turns `late` into `due`.
 */
const late = {isLate: true, now: start + 1}

// The row's facts are spread last and win over the base party. For example, a deleted account with
// `isClosed` fits both `abandoned` and `reopened`, and expects the first because that check runs
// earlier. Likewise, a host at 90 is `hosting` although the billing day has come.
it.each<[PartyPhase, string, Partial<PartyFacts>]>([
  ['scheduled', 'a saved card before the billing day', {now: 89}],
  ['due', 'a saved card on the billing day', {now: 90}],
  ['due', 'a saved card whose billing day passed before the end of the event', over],
  ['charging', 'a charge that is waiting for the bank', {now: 90, paymentState: 'pending'}],
  ['paid', 'a successful charge', {now: 90, paymentState: 'paid'}],
  ['owing', 'a declined charge', {now: 90, paymentState: 'refused'}],
  ['free', 'a free place', {now: 90, paymentState: 'none'}],
  ['nowFree', 'a price of 0 on the billing day', {now: 90, priceInCents: 0}],
  ['nowFree', 'a price of 0 after a declined charge', {paymentState: 'refused', priceInCents: 0}],
  ['hosting', 'a host', {isHost: true, now: 90}],

  ['waitlisted', 'a user on the waitlist', {hasPlace: false, now: 90}],
  ['displaced', 'a lost place that was paid', {hasPlace: false, paymentState: 'paid'}],
  [
    'displaced',
    'a lost place whose charge was declined',
    {hasPlace: false, paymentState: 'refused'},
  ],
  [
    'displaced',
    'a user on the waitlist with an authorized amount',
    {hasPlace: false, paymentState: 'held'},
  ],
  [
    'abandoned',
    'a lost place of a deleted account',
    {hasAccount: false, hasPlace: false, paymentState: 'paid'},
  ],
  [
    'abandoned',
    'an unpaid place of a deleted account on a new date',
    {hasAccount: false, isClosed: true},
  ],
  [
    'abandoned',
    'a deleted account on the waitlist for a new date',
    {hasAccount: false, hasPlace: false, isClosed: true, paymentState: 'paid'},
  ],
  ['late', 'a place since the start of the event', late],
  ['due', 'a place since the start, after check-in', {...late, isCheckedIn: true}],
  ['nowFree', 'a free place since the start', {...late, priceInCents: 0}],

  ['withdrawn', 'a user who no longer attends', {isRegistered: false, paymentState: 'paid'}],
  [
    'nonRefundable',
    'a paid user who is removed after the event',
    {...over, isRegistered: false, paymentState: 'paid'},
  ],
  ['withdrawn', 'an unpaid user who is removed after the event', {...closed, isRegistered: false}],
  ['closing', 'a user who is still on the waitlist after the event', {...over, hasPlace: false}],
  ['closing', 'a late place without check-in after the event', {...over, isLate: true}],
  ['closed', 'an event whose end was already processed', {...closed, paymentState: 'paid'}],
  ['reopened', 'an event with a new date after its end', {isClosed: true}],
])('%s: %s', (phase, _, facts) => expect(findPartyPhase({...party, ...facts})).toBe(phase))
