/** Japanese keyboards write wide digits, and many people a comma before the cents. */
const toDigits = (text: string) =>
  text
    .normalize('NFKC')
    .replaceAll(',', '.')
    .replace(/[^\d.]/g, '')

/** The price that somebody typed, in the currency's basic unit; 0 where there is none. */
export const readPrice = (text: string) => Number(toDigits(text)) || 0

export const toPriceText = (price: number | undefined) =>
  price === undefined || Number.isNaN(price) ? '' : String(price)
