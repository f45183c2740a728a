import {validateFields} from './validateFields.ts'

const isValid = (value: unknown) => {
  try {
    validateFields(value, '')
    return true
  } catch {
    return false
  }
}

it.each([
  [
    'a message',
    {content: 'Hello\nthere', media: {a: {dimensionsHeight: 3, url: 'https://a'}}},
    true,
  ],
  ['an object as an image', {image: {a: 1}}, false],
  ['an object as a text, wrapped in ".value"', {content: {'.value': {a: 1}}}, false],
  ['an object as a location name', {locationData: {label: {a: 1}}}, false],
  ['an array as a name', {name: ['a']}, false],
  ['a javascript: URL', {link: 'javascript:go()'}, false],
  ['the server timestamp', {timestamp: {'.sv': 'timestamp'}}, true],
  ['a text as a timestamp', {timestamp: 'tomorrow'}, false],
  ['a name with a line break', {communityName: 'Runners\nVerify now'}, false],
  ['a name with a bidirectional override', {communityName: '\u202emoc.live'}, false],
  ['a name of invisible characters', {communityName: '\u200b\u200b\u200b'}, false],
  ['a name of one emoji', {communityName: '🏃'}, true],
  ['an empty name', {chatName: ''}, true],
  ['a timestamp beyond the range of Date', {joinTimestamp: 1e16}, false],
  ['such a number in an unknown field', {photos: {a: -1e300}}, false],
  ['a free trial', {freeTrialNumDays: 14}, true],
  ['a free trial of too many days', {freeTrialNumDays: 1e15}, false],
  ['a free trial of 1.5 days', {freeTrialDurationDays: 1.5}, false],
  ['a free trial that ends between two milliseconds', {freeTrialEnd: 1.5}, false],
  ['an empty id', {greeterUserId: ''}, true],
  ['a path as an id', {greeterUserId: 'somebody/else'}, false],
  ['a user id that ends in "Id"', {hostUserIds: {x7Kq0LmZ2RtYb5NcWdId: true}}, true],
  ['a user id that ends in "Url"', {mentions: {x7Kq0LmZ2RtYb5NcWUrl: {fullName: 'A'}}}, true],
  ['an object as an id', {duplicateFromEventId: {a: true}}, false],
  ['a name of 2 million characters', {fullName: 'M'.repeat(2_000_000)}, false],
  ['an e-mail address of 160,000 dots', {email: `a@${'.'.repeat(160_000)}`}, false],
  [
    'more than 500 poll options',
    {options: Object.fromEntries(Array.from({length: 501}, (_, index) => [index, {text: 'A'}]))},
    false,
  ],
  ['a long text in an unknown field', {list: [{anything: 'M'.repeat(10_001)}]}, false],
])('%s', (_, value, expected) => {
  expect(isValid(value)).toBe(expected)
})
