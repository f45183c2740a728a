import {CurrencyUtils} from './CurrencyUtils'

/**
 * Japanese keyboards write wide digits, and many people a comma before the cents. Before three digits
 * either sign stands for thousands: "5,000" is no five.
 */
const toDigits = (text: string) => {
  const entry = text.normalize('NFKC').replace(/[^\d.,]/g, '')
  const price = entry.startsWith('0') ? entry : entry.replace(/[.,](?=\d{3}(?!\d))/g, '')
  return price.replaceAll(',', '.')
}

/** The price that somebody typed, in the currency's basic unit; 0 where there is none. */
export const readPrice = (text: string) => Number(toDigits(text)) || 0

/** The same in whole cents. */
export const readCents = (text: string, currency: string) =>
  Math.round(CurrencyUtils.ConvertToSmallestUnit(readPrice(text), currency))

/** Cents show in full, or not at all. */
export const toPriceText = (price: number | undefined) => {
  if (price === undefined || Number.isNaN(price)) return ''
  return Number.isInteger(price) ? String(price) : price.toFixed(2)
}
