import {CurrencyUtils} from './CurrencyUtils'

/**
 * Returns the digits, commas and periods of the first number. Pasted prices may have other text around them:
 * "Fr. 49.90 p.P.". Japanese keyboards type full-width digits, which NFKC converts.
 */
export const findPrice = (text: string) => {
  const number = /(?:(?<!\p{L})[.,])?\d+(?:[\s.,'’]\d+)*/u
  return (number.exec(text.normalize('NFKC'))?.[0] ?? '').replace(/[^\d.,]/g, '')
}

/**
 * Normalizes decimal commas. A comma or period before exactly three digits is a thousands separator: "5,000"
 * is 5000.
 */
const toDigits = (text: string) => {
  const entry = findPrice(text)
  const price = entry.startsWith('0') ? entry : entry.replace(/[.,](?=\d{3}(?!\d))/g, '')
  return price.replaceAll(',', '.')
}

/** Parses a typed price, in the currency's basic unit; 0 if there is none. */
export const readPrice = (text: string) => Number(toDigits(text)) || 0

/** Parses a typed price, in cents. */
export const readCents = (text: string, currency: string) =>
  Math.round(CurrencyUtils.ConvertToSmallestUnit(readPrice(text), currency))

/** Formats with two decimals, or none for whole amounts. */
export const toPriceText = (price: number | undefined) => {
  if (price === undefined || Number.isNaN(price)) return ''
  return Number.isInteger(price) ? String(price) : price.toFixed(2)
}
