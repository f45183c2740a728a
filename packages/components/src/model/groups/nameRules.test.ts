import {isNameTooShort} from './nameRules'

it.each([
  ['Zen', false],
  ['ab ', true],
  [' 雑談 ', true],
  ['', true],
])('"%s" is too short for a name: %s', (name, expected) =>
  expect(isNameTooShort(name)).toBe(expected),
)
