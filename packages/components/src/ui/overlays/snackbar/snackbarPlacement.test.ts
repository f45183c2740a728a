import {placeSnackbar} from './snackbarPlacement'

const phone = {cardHeight: 60, insets: {bottom: 34, top: 50}, windowHeight: 800}
const anchor = {height: 40, y: 400}

it.each([
  ['on the bottom inset', {}, {bottom: 34}],
  ['never right at the edge', {insets: {bottom: 0, top: 0}}, {bottom: 16}],
  ['under the top inset', {position: 'top'}, {top: 50}],
  ['at a distance of its own', {offset: 100}, {bottom: 100}],
  ['above its anchor', {anchor}, {top: 324}],
  ['below its anchor', {anchor, position: 'bottom'}, {top: 456}],
  ['above a sheet that is still coming up', {anchor: {height: 200, y: 800}}, {top: 524}],
  ['inside the window', {anchor: {height: 40, y: 20}}, {top: 16}],
  ['at the margin when it is too high', {anchor, cardHeight: 790}, {top: 16}],
] as const)('a card stands %s', (_, fields, expected) => {
  expect(placeSnackbar({...phone, ...fields})).toEqual(expected)
})
