import {findPartyPhase} from './partyPhase.ts'
import type {PartyFacts, PartyPhase} from './partyPhase.ts'

const [start, end] = [100, 103]

/** Somebody with a place and a good card, who can still cancel. */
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
  money: 'promised',
  now: 50,
  priceInCents: 1000,
}
const over = {isOver: true, now: end + 1}
const closed = {...over, isClosed: true}
const late = {isLate: true, now: start + 1}

it.each<[PartyPhase, string, Partial<PartyFacts>]>([
  ['promised', 'can cancel until the day that they were told', {now: 89}],
  ['due', 'pays from that day on', {now: 90}],
  ['due', 'pays also when the event was over by then', over],
  ['charging', 'isn’t asked twice at once', {money: 'asked', now: 90}],
  ['paid', 'has paid', {money: 'taken', now: 90}],
  ['owing', 'has a card that was refused', {money: 'refused', now: 90}],
  ['free', 'never had to pay', {money: 'none', now: 90}],
  ['spared', 'pays nothing for what is free on that day', {now: 90, priceInCents: 0}],
  ['spared', 'owes nothing more for it either', {money: 'refused', priceInCents: 0}],
  ['hosting', 'hosts', {isHost: true, now: 90}],

  ['waiting', 'waits for a place', {hasPlace: false, now: 90}],
  ['displaced', 'has lost a place that was paid', {hasPlace: false, money: 'taken'}],
  ['displaced', 'has lost one whose payment was refused', {hasPlace: false, money: 'refused'}],
  ['displaced', 'waits with money held on their card', {hasPlace: false, money: 'held'}],
  ['abandoned', 'has no account', {hasAccount: false, hasPlace: false, money: 'taken'}],
  ['abandoned', 'has none to pay for a new date', {hasAccount: false, isClosed: true}],
  [
    'abandoned',
    'has none to wait on a new date',
    {hasAccount: false, hasPlace: false, isClosed: true, money: 'taken'},
  ],
  ['late', 'got one only then', late],
  ['due', 'got one only then, and is there', {...late, isCheckedIn: true}],
  ['spared', 'got one only then, for nothing', {...late, priceInCents: 0}],

  ['gone', 'comes no more', {isRegistered: false, money: 'taken'}],
  ['kept', 'is taken off after the event', {...over, isRegistered: false, money: 'taken'}],
  ['gone', 'is taken off after it, and never paid', {...closed, isRegistered: false}],
  ['closing', 'still waits when it is over', {...over, hasPlace: false}],
  ['closing', 'came too late when it is over', {...over, isLate: true}],
  ['closed', 'was at an event that is over', {...closed, money: 'taken'}],
  ['reopened', 'comes to one whose date is put right', {isClosed: true}],
])('%s: who %s', (phase, _, facts) => expect(findPartyPhase({...party, ...facts})).toBe(phase))
