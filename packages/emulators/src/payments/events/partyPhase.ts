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
  isOver: boolean
  /** The event takes place, and they come to it with the ticket that they agreed to pay for. */
  isRegistered: boolean
  /**
   * How far the payment has come: nothing was ever to be paid, a card was left, money is held on it, the
   * bank is being asked for it, the card was refused, or the money is there.
   */
  money: 'asked' | 'held' | 'none' | 'promised' | 'refused' | 'taken'
  now: number
  /** since when they have a place; 0 for those who had one from the beginning */
  placedAt: number
  /** what they owe for the party as it is now */
  priceInCents: number
  startsAt: number
}

/**
 * How a party stands at this moment, and so what becomes of its money:
 *
 * | phase     | who                                            | what follows                           |
 * | --------- | ---------------------------------------------- | -------------------------------------- |
 * | gone      | they come no more, or there is no event        | money back, nothing owed               |
 * | kept      | the same, once the event is over               | what was paid stays paid               |
 * | closing   | the event is over                              | who hasn't paid by now owes nothing    |
 * | closed    | it was over before                             | -                                      |
 * | reopened  | it was over, but its date was wrong            | all stands as before                   |
 * | displaced | they have lost their place                     | money back, the card is kept           |
 * | abandoned | the same, and nobody is left to be charged     | the registration ends                  |
 * | waiting   | they have no place yet                         | -                                      |
 * | paid      | the money is there                             | -                                      |
 * | free      | nothing was ever to be paid                    | -                                      |
 * | hosting   | hosts need no ticket                           | the card is kept                       |
 * | spared    | it costs nothing any more                      | the card is let go, debts are forgotten |
 * | owing     | the card was refused                           | they pay in My Payments                |
 * | late      | their place came after the start               | they owe once they are checked in      |
 * | charging  | the bank is being asked                        | -                                      |
 * | promised  | they can cancel until the day of billing       | who has less time than told hears of it |
 * | due       | that day has come                              | the card is charged                    |
 */
export type Phase =
  | 'abandoned'
  | 'charging'
  | 'closed'
  | 'closing'
  | 'displaced'
  | 'due'
  | 'free'
  | 'gone'
  | 'hosting'
  | 'kept'
  | 'late'
  | 'owing'
  | 'paid'
  | 'promised'
  | 'reopened'
  | 'spared'
  | 'waiting'

export function findPhase(party: PartyFacts): Phase {
  const {hasPlace, isCheckedIn, isClosed, isHost, isOver, isRegistered, money, now} = party
  if (isClosed && !isOver) return 'reopened'
  if (!isRegistered) return isOver && money === 'taken' ? 'kept' : 'gone'
  if (isClosed) return 'closed'

  const isLate = party.placedAt > party.startsAt && !isCheckedIn
  const isUnpaid = money === 'held' || money === 'promised'
  if (isOver && !(isUnpaid && hasPlace && !isHost && !isLate)) return 'closing'

  if (!hasPlace) {
    if (money === 'none' || money === 'promised') return 'waiting'
    return party.hasAccount ? 'displaced' : 'abandoned'
  }
  if (money === 'taken') return 'paid'
  if (money === 'none') return 'free'
  if (isHost) return 'hosting'
  if (money === 'asked') return 'charging'
  const isFree = party.priceInCents === 0
  if (money === 'refused') return isFree ? 'spared' : 'owing'
  const isBilled = party.billedAt <= now
  if (isBilled && isFree) return 'spared'
  if (isLate) return 'late'
  return isBilled ? 'due' : 'promised'
}
