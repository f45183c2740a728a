/** Everything that determines what happens with the payment of a party (a user and their guests). */
export type PartyFacts = {
  /** when the card is charged */
  billedAt: number
  /** false once the user has deleted their account */
  hasAccount: boolean
  hasPlace: boolean
  isCheckedIn: boolean
  /** The end of the event has already been processed. */
  isClosed: boolean
  isHost: boolean
  /** They got their place after the event had started. */
  isLate: boolean
  isOver: boolean
  /**
   * The event isn't canceled, and the user still attends with the ticket type that they agreed to pay for.
   */
  isRegistered: boolean
  now: number
  /**
   * `none`: there was never anything to pay. `cardSaved`: a card is saved for a later charge. `held`: the
   * amount is authorized, not captured. `pending`: the charge is waiting for the bank. `refused`: the card
   * was declined. `paid`: the charge succeeded.
   */
  paymentState: 'cardSaved' | 'held' | 'none' | 'paid' | 'pending' | 'refused'
  /** the price of the party in its current size */
  priceInCents: number
}

export type PartyStep =
  | 'charge'
  | 'close'
  | 'keepPayment'
  | 'lowerDebt'
  | 'makeFree'
  | 'none'
  | 'postpone'
  | 'release'
  | 'removePlace'
  | 'reopen'
  | 'updateCancellationDay'

type PhaseAction = {
  /**
   * When the card is charged: `later` on a day that the user was told, `withPlace` once they leave the
   * waitlist.
   */
  charge: 'later' | 'none' | 'now' | 'withPlace'
  step: PartyStep
}

/** The phases of a party's payment, with the step that `updatePartyPayment` takes in each. */
export const partyPhases = {
  /** The place isn't paid and the account is deleted, so nobody can be charged: the place is removed. */
  abandoned: {charge: 'none', step: 'removePlace'},
  /** The charge is waiting for the bank. */
  charging: {charge: 'none', step: 'none'},
  /** The end of the event has already been processed. */
  closed: {charge: 'none', step: 'none'},
  /** The event is over, and there is nothing left to charge. */
  closing: {charge: 'none', step: 'close'},
  /** They lost their place: they get a refund, and their card stays saved for another place. */
  displaced: {charge: 'none', step: 'postpone'},
  /** The billing day has come. */
  due: {charge: 'now', step: 'charge'},
  /** There was never anything to pay. */
  free: {charge: 'none', step: 'none'},
  /** Hosts need no ticket. Their card stays saved in case they stop hosting. */
  hosting: {charge: 'none', step: 'none'},
  /** They got their place after the start, and are charged only if they check in. */
  late: {charge: 'none', step: 'none'},
  /** They were removed after the event: payments aren't refunded. */
  nonRefundable: {charge: 'none', step: 'keepPayment'},
  /** The price is now 0: authorizations and debts are canceled. */
  nowFree: {charge: 'none', step: 'makeFree'},
  /** The card was declined: they can pay in My Payments. */
  owing: {charge: 'none', step: 'lowerDebt'},
  /** The charge succeeded. */
  paid: {charge: 'none', step: 'none'},
  /** An event that was over got a new date: its payments continue. */
  reopened: {charge: 'none', step: 'reopen'},
  /** They can cancel until the billing day, and are notified if it moves to an earlier date. */
  scheduled: {charge: 'later', step: 'updateCancellationDay'},
  /** They are on the waitlist. */
  waitlisted: {charge: 'withPlace', step: 'none'},
  /** They no longer attend, or the event is canceled: payments are refunded and debts canceled. */
  withdrawn: {charge: 'none', step: 'release'},
} as const satisfies Record<string, PhaseAction>

export type PartyPhase = keyof typeof partyPhases

/** Earlier checks take precedence. */
export function findPartyPhase(party: PartyFacts): PartyPhase {
  const {hasPlace, isCheckedIn, isClosed, isHost, isOver, isRegistered, now, paymentState} = party
  const needsNoPayment = paymentState === 'none' || (paymentState === 'paid' && hasPlace)
  const isAbandonable = isRegistered && !isOver && !isHost && !party.hasAccount
  if (isAbandonable && !needsNoPayment) return 'abandoned'
  if (isClosed && !isOver) return 'reopened'
  if (!isRegistered) return isOver && paymentState === 'paid' ? 'nonRefundable' : 'withdrawn'
  if (isClosed) return 'closed'

  const isLate = party.isLate && !isCheckedIn
  const isUnpaid = paymentState === 'held' || paymentState === 'cardSaved'
  if (isOver && !(isUnpaid && hasPlace && !isHost && !isLate)) return 'closing'

  if (!hasPlace)
    return paymentState === 'none' || paymentState === 'cardSaved' ? 'waitlisted' : 'displaced'
  if (paymentState === 'paid') return 'paid'
  if (paymentState === 'none') return 'free'
  const isFree = party.priceInCents === 0
  if (paymentState === 'refused') return isFree ? 'nowFree' : 'owing'
  if (isHost) return 'hosting'
  if (paymentState === 'pending') return 'charging'
  const isBilled = party.billedAt <= now
  if (isBilled && isFree) return 'nowFree'
  if (isLate) return 'late'
  return isBilled ? 'due' : 'scheduled'
}
