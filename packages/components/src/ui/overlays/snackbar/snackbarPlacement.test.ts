import {placeSnackbar} from './snackbarPlacement'

const phone = {cardHeight: 60, insets: {bottom: 34, top: 50}, windowHeight: 800}
const anchor = {height: 40, y: 400}

it.each([
  ['at the bottom safe area', {}, {bottom: 34}],
  ['with a margin if there is no safe area', {insets: {bottom: 0, top: 0}}, {bottom: 16}],
  ['below the top safe area', {position: 'top'}, {top: 50}],
  ['at a custom offset', {offset: 100}, {bottom: 100}],
  ['above its anchor', {anchor}, {top: 324}],
  ['below its anchor', {anchor, position: 'bottom'}, {top: 456}],
  ['above a sheet that is still sliding in', {anchor: {height: 200, y: 800}}, {top: 524}],
  ['within the window', {anchor: {height: 40, y: 20}}, {top: 16}],
  ['at the margin if it is too high for the window', {anchor, cardHeight: 790}, {top: 16}],
] as const)('places a snackbar %s', (_, fields, expected) => {
  expect(placeSnackbar({...phone, ...fields})).toEqual(expected)
})
