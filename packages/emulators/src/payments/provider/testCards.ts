/**
 * How Stripe's published test cards behave. `asksOnce` needs no further authentication after one while saving
 * the card, `asksAlways` needs one for each payment, and `failsLater` can be saved but not charged.
 */
export type CardBehaviour = 'accepted' | 'asksAlways' | 'asksOnce' | 'failsLater' | CardRefusal

export type CardRefusal = (typeof cardRefusals)[number]

export const cardRefusals = ['generic_decline', 'insufficient_funds', 'lost_card'] as const

type TestCard = {behaviour: CardBehaviour; brand: string; country: string}

const card = (behaviour: CardBehaviour, brand = 'visa', country = 'US'): TestCard => ({
  behaviour,
  brand,
  country,
})

const cards: Readonly<Record<string, TestCard>> = {
  '4000000000000002': card('generic_decline'),
  '4000000000000341': card('failsLater'),
  '4000000000009987': card('lost_card'),
  '4000000000009995': card('insufficient_funds'),
  '4000002500003155': card('asksOnce'),
  '4000002760003184': card('asksAlways'),
  '4000003920000003': card('accepted', 'visa', 'JP'),
  '4000008260000000': card('accepted', 'visa', 'GB'),
  '4242424242424242': card('accepted'),
  '378282246310005': card('accepted', 'amex'),
  '3566002020360505': card('accepted', 'jcb', 'JP'),
  '5555555555554444': card('accepted', 'mastercard'),
  '6011111111111117': card('accepted', 'discover'),
}

export const findTestCard = (number: string): TestCard | undefined =>
  Object.hasOwn(cards, number) ? cards[number] : undefined
