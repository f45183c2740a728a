import {normalizePhoneNumber} from './normalizePhoneNumber'

it.each([
  ['+81 090-1234-5678', '+819012345678'],
  ['+81 90-1234-5678', '+819012345678'],
  ['+1 242 555 0101', '+12425550101'],
  ['+44 (0)20 7946 0000', '+442079460000'],
  ['+39 06 698 12345', '+390669812345'],
  ['+353 087 123 4567', '+353871234567'],
])('normalizes %s to %s', (written, number) => expect(normalizePhoneNumber(written)).toBe(number))
