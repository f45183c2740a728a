import type {CardRecord, PaymentMethodRecord} from '@/model/payments/paymentRecords'

const brandNames: Readonly<Record<string, string>> = {
  amex: 'American Express',
  diners: 'Diners Club',
  discover: 'Discover',
  jcb: 'JCB',
  mastercard: 'Mastercard',
  MasterCard: 'Mastercard',
  unionpay: 'UnionPay',
  unknown: 'Card',
  visa: 'Visa',
}

export const NormalizeCardBrand = (brand: string | undefined) =>
  brand ? (brandNames[brand] ?? brand) : 'Unknown card'

export const NormalizeStripeCard = (card: CardRecord) => ({
  ...card,
  brand: NormalizeCardBrand(card.brand),
})

/** Undefined if the payment method isn't a card. */
export const ResolveStripeCardFromPaymentMethod = (
  method: PaymentMethodRecord | null | undefined,
) => {
  if (method?.type !== 'card') return undefined
  const {card, cardBrand, expiresMonth = 0, expiresYear = 0, last4 = ''} = method
  return NormalizeStripeCard(card ?? {brand: cardBrand, expiresMonth, expiresYear, last4})
}
