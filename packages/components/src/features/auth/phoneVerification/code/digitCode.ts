import {digitsOf} from '../../../../model/auth/phoneVerification/number/phoneNumbers'

export type Selection = {end: number; start: number}

/** What a change leaves in the boxes, and which box takes the focus: null for none. */
export type DigitEdit = {digits: string[]; focusedBox: number | null}

/**
 * Reads the text that a box now holds, which is its old digit and whatever was typed, pasted or
 * filled in beside or over it. `selection` is the one before the change.
 */
export const enterText = (
  digits: readonly string[],
  box: number,
  text: string,
  selection: Selection,
): DigitEdit => {
  const entered = digitsOf(text)
  const oldDigit = digits[box] ?? ''
  const isReplaced =
    selection.end > selection.start || (entered.length === 1 && entered !== oldDigit)
  const keptLength = oldDigit && !isReplaced ? 1 : 0
  const start = keptLength ? selection.start : 0
  const added = entered.slice(start, start + Math.max(0, entered.length - keptLength))

  const wholeCode = [entered, added].find(({length}) => length === digits.length)
  if (wholeCode) return {digits: [...wholeCode], focusedBox: null}
  const nextBox = box + added.length
  return {
    digits: digits.map((digit, index) =>
      index === box ? (added[0] ?? '') : (added[index - box] ?? digit),
    ),
    focusedBox: nextBox < digits.length ? nextBox : box,
  }
}

export const eraseDigit = (digits: readonly string[], box: number): DigitEdit => {
  const erased = digits[box] ? box : Math.max(0, box - 1)
  return {digits: digits.map((digit, index) => (index === erased ? '' : digit)), focusedBox: erased}
}
