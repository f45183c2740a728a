/** All that decides on a registered party's money. */
export type PartyFacts = {
  /** the day on which the card is charged, as the payer was told */
  billedAt: number
  /** They can still be charged: their account exists. */
  hasAccount: boolean
  hasPlace: boolean
  isCheckedIn: boolean
  /** The event was over at the last look. */
  isClosed: boolean
  isHost: boolean
  /** Their place came once the event had begun. */
  isLate: boolean
  isOver: boolean
  /** The event takes place, and they come to it with the ticket that they agreed to pay for. */
  isRegistered: boolean
  /**
   * How far the payment has come: nothing was ever to be paid, a card was left, money is held on it, the
   * bank is being asked for it, the card was refused, or the money is there.
   */
  money: 'asked' | 'held' | 'none' | 'promised' | 'refused' | 'taken'
  now: number
  /** what they owe for the party as it is now */
  priceInCents: number
}

/** What has to happen with a party's money. */
export type PartyStep =
  | 'charge'
  | 'close'
  | 'endPlace'
  | 'keep'
  | 'keepDay'
  | 'lowerDebt'
  | 'none'
  | 'postpone'
  | 'release'
  | 'reopen'
  | 'spare'

type Meaning = {
  /** When the card is charged next: `later` is a day that they know. */
  charge: 'later' | 'none' | 'now' | 'withPlace'
  step: PartyStep
}

/** How a party can stand, and what that means for its money. */
export const partyPhases = {
  /** It isn't paid, or no longer, and nobody is left to be charged: their place ends. */
  abandoned: {charge: 'none', step: 'endPlace'},
  /** The bank is being asked. */
  charging: {charge: 'none', step: 'none'},
  /** The event was over before. */
  closed: {charge: 'none', step: 'none'},
  /** The event is over: who hasn't paid by now owes nothing. */
  closing: {charge: 'none', step: 'close'},
  /** They have lost their place: they get their money back, and the card is kept for another one. */
  displaced: {charge: 'none', step: 'postpone'},
  /** The day of billing has come. */
  due: {charge: 'now', step: 'charge'},
  /** Nothing was ever to be paid. */
  free: {charge: 'none', step: 'none'},
  /** They come no more, or there is no event: they get their money back, and owe nothing. */
  gone: {charge: 'none', step: 'release'},
  /** Hosts need no ticket; their card is kept, should they host no more. */
  hosting: {charge: 'none', step: 'none'},
  /** They come no more, but the event is over: what was paid stays paid. */
  kept: {charge: 'none', step: 'keep'},
  /** Their place came after the start: they owe once they are checked in. */
  late: {charge: 'none', step: 'none'},
  /** The card was refused: they pay in My Payments. */
  owing: {charge: 'none', step: 'lowerDebt'},
  /** The money is there. */
  paid: {charge: 'none', step: 'none'},
  /** They can cancel until the day of billing, and hear of it if that comes earlier than told. */
  promised: {charge: 'later', step: 'keepDay'},
  /** The event was over, but its date was wrong: all stands as before. */
  reopened: {charge: 'none', step: 'reopen'},
  /** It costs nothing any more: the card is let go, and debts are forgotten. */
  spared: {charge: 'none', step: 'spare'},
  /** They have no place yet. */
  waiting: {charge: 'withPlace', step: 'none'},
} as const satisfies Record<string, Meaning>

export type PartyPhase = keyof typeof partyPhases

/** The first line that applies. */
export function findPartyPhase(party: PartyFacts): PartyPhase {
  const {hasPlace, isCheckedIn, isClosed, isHost, isOver, isRegistered, money, now} = party
  const isPaidFor = money === 'none' || (money === 'taken' && hasPlace)
  const isLeftOver = isRegistered && !isOver && !isHost && !party.hasAccount
  if (isLeftOver && !isPaidFor) return 'abandoned'
  if (isClosed && !isOver) return 'reopened'
  if (!isRegistered) return isOver && money === 'taken' ? 'kept' : 'gone'
  if (isClosed) return 'closed'

  const isLate = party.isLate && !isCheckedIn
  const isUnpaid = money === 'held' || money === 'promised'
  if (isOver && !(isUnpaid && hasPlace && !isHost && !isLate)) return 'closing'

  if (!hasPlace) return money === 'none' || money === 'promised' ? 'waiting' : 'displaced'
  if (money === 'taken') return 'paid'
  if (money === 'none') return 'free'
  const isFree = party.priceInCents === 0
  if (money === 'refused') return isFree ? 'spared' : 'owing'
  if (isHost) return 'hosting'
  if (money === 'asked') return 'charging'
  const isBilled = party.billedAt <= now
  if (isBilled && isFree) return 'spared'
  if (isLate) return 'late'
  return isBilled ? 'due' : 'promised'
}
