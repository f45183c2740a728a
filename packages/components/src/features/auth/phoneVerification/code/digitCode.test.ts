/*
 * Checks the pure edit functions of the code input in tables: boxes before, the edit, boxes after
 * and the box to focus. Codes are written as strings to keep the rows readable.
 */
import {enterNewCode, enterText, eraseDigit} from './digitCode'

/**
 * An underscore is an empty box: `12_` becomes `['1', '2', '']`.
 */
const boxes = (text: string) => [...text].map(sign => (sign === '_' ? '' : sign))
/**
 * One argument gives a caret, two give a selection: `caret(0, 1)` selects the old digit.
 */
const caret = (start: number, end = start) => ({end, start})

// The text is the whole content of the box after the edit, old digit included. For "27" with the
// caret after the 2, the 7 is new and replaces it, and box 2 gets the focus.
it.each([
  ['a digit', '______', 0, '1', caret(0), '1_____', 1],
  ['the last digit', '12345_', 5, '6', caret(0), '123456', 5],
  ['a digit after the old one', '123___', 1, '27', caret(1), '173___', 2],
  ['a digit before the old one', '123___', 1, '72', caret(0), '173___', 2],
  ['a digit replacing the old one', '123___', 1, '7', caret(0, 1), '173___', 2],
  ['the same digit replacing the old one', '123___', 1, '2', caret(0, 1), '123___', 2],
  ['a whole code', '______', 0, '12-34-56', caret(0), '123456', null],
  ['a whole code beside an old digit', '9_____', 0, '9123456', caret(1), '123456', null],
  ['a whole code into a later box', '______', 3, '123456', caret(0), '123456', null],
  ['full-width digits', '______', 0, '１２３４５６', caret(0), '123456', null],
  ['part of a code', '______', 2, '123', caret(0), '__123_', 5],
  ['more digits than there are boxes left', '______', 4, '123', caret(0), '____12', 4],
  ['a letter', '______', 0, 'a', caret(0), '______', 0],
  ['an empty text', '123___', 1, '', caret(1), '1_3___', 1],
])('enters %s', (_, before, box, text, selection, after, focusedBox) => {
  expect(enterText(boxes(before), box, text, selection)).toEqual({
    digits: boxes(after),
    focusedBox,
  })
})

// "1987654" still begins with the old 1, which is removed although the caret says 0. "198765"
// already has six digits, so its 1 is kept.
it.each([
  ['a digit', '17', caret(1), '7_____', 1],
  ['the same first digit', '11', caret(1), '1_____', 1],
  ['a whole code', '1654321', caret(1), '654321', null],
  ['a whole code with an outdated caret', '1987654', caret(0), '987654', null],
  ['a whole code in place of the old digit', '198765', caret(1), '198765', null],
  ['Backspace', '', caret(1), '______', 0],
])('replaces a rejected code with %s', (_, text, selection, after, focusedBox) => {
  expect(enterNewCode(boxes('123456'), text, selection)).toEqual({digits: boxes(after), focusedBox})
})

// An empty box passes the deletion to the one before it, but box 0 has none, so nothing changes
// there.
it.each([
  ['its own digit', '123___', 2, '12____', 2],
  ['the digit before an empty box', '123___', 3, '12____', 2],
  ['nothing before the first box', '_23___', 0, '_23___', 0],
])('Backspace deletes %s', (_, before, box, after, focusedBox) => {
  expect(eraseDigit(boxes(before), box)).toEqual({digits: boxes(after), focusedBox})
})
