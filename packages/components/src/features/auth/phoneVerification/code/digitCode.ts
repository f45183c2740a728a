import {digitsOf} from '@/model/auth/phoneVerification/number/phoneNumbers'

export type Selection = {end: number; start: number}

/** The digits after an edit, and the box to focus (null for none). */
export type DigitEdit = {digits: string[]; focusedBox: number | null}

/** Returns the digits that were typed, pasted or autofilled next to a box's old digit or in its place. */
const findAdded = (oldDigit: string, entered: string, selection: Selection) => {
  const isReplaced =
    selection.end > selection.start || (entered.length === 1 && entered !== oldDigit)
  if (!oldDigit || isReplaced) return entered
  const before = entered.endsWith(oldDigit) ? entered.slice(0, -1) : undefined
  const after = entered.startsWith(oldDigit) ? entered.slice(1) : undefined
  // With autofill, phones may report the caret too late or replace the old digit.
  return (selection.start > 0 ? (after ?? before) : (before ?? after)) ?? entered
}

/** Applies the new text of a box. `selection` is the one before the edit. */
export const enterText = (
  digits: readonly string[],
  box: number,
  text: string,
  selection: Selection,
): DigitEdit => {
  const entered = digitsOf(text)
  const added = findAdded(digits[box] ?? '', entered, selection)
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

/** Like `enterText`, for the first box of a rejected code: the input starts a new code. */
export const enterNewCode = (
  digits: readonly string[],
  text: string,
  selection: Selection,
): DigitEdit => {
  const entered = digitsOf(text)
  const isWholeCode = entered.length === digits.length
  const added = isWholeCode ? entered : findAdded(digits[0] ?? '', entered, selection)
  const emptyBoxes = digits.map(() => '')
  return enterText(emptyBoxes, 0, added, {end: 0, start: 0})
}

export const eraseDigit = (digits: readonly string[], box: number): DigitEdit => {
  const erased = digits[box] ? box : Math.max(0, box - 1)
  return {digits: digits.map((digit, index) => (index === erased ? '' : digit)), focusedBox: erased}
}
