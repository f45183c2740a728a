/** What one person pays for an event; only the back end writes it. */
export type EventPaymentRecord = {
  currency?: string
  /** from 0 to 1 */
  discountPercent?: number
  guestPrices?: Record<string, {priceInCents?: number}>
  /** Replaces the event's price. */
  priceInCents?: number
  /** The host set the price by hand: no discount comes on top. */
  priceWasAdjusted?: boolean
  registrationTypeId?: string
  status?: string
}
