import {validateFields} from './validateFields.ts'

const isTaken = (value: unknown) => {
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
  ['a record as a picture', {image: {a: 1}}, false],
  ['a record as a text, wrapped', {content: {'.value': {a: 1}}}, false],
  ['a record as the name of a place', {locationData: {label: {a: 1}}}, false],
  ['a list as a name', {name: ['a']}, false],
  ['an address that runs something', {link: 'javascript:go()'}, false],
  ['the server’s time', {timestamp: {'.sv': 'timestamp'}}, true],
  ['a word as a time', {timestamp: 'tomorrow'}, false],
  ['a name of two lines', {communityName: 'Runners\nVerify now'}, false],
  ['a name that turns around', {communityName: '\u202emoc.live'}, false],
  ['a name that nobody sees', {communityName: '\u200b\u200b\u200b'}, false],
  ['a name of one picture', {communityName: '🏃'}, true],
  ['no name', {chatName: ''}, true],
  ['a time that no calendar has', {joinTimestamp: 1e16}, false],
  ['the same without a known name', {photos: {a: -1e300}}, false],
  ['a free trial', {freeTrialNumDays: 14}, true],
  ['a free trial that no calendar has', {freeTrialNumDays: 1e15}, false],
  ['a free trial of a day and a half', {freeTrialDurationDays: 1.5}, false],
  ['nobody as a greeter', {greeterUserId: ''}, true],
  ['a path as a greeter', {greeterUserId: 'somebody/else'}, false],
  ['a host whose id ends like a name', {hostUserIds: {x7Kq0LmZ2RtYb5NcWdId: true}}, true],
  ['a mention of somebody like that', {mentions: {x7Kq0LmZ2RtYb5NcWUrl: {fullName: 'A'}}}, true],
  ['a record as the origin of an event', {duplicateFromEventId: {a: true}}, false],
  ['a name of megabytes', {fullName: 'M'.repeat(2_000_000)}, false],
  ['an address of dots', {email: `a@${'.'.repeat(160_000)}`}, false],
  [
    'more choices than anybody reads',
    {options: Object.fromEntries(Array.from({length: 501}, (_, index) => [index, {text: 'A'}]))},
    false,
  ],
  ['a text of no known field without an end', {list: [{anything: 'M'.repeat(10_001)}]}, false],
])('%s', (_, value, isSound) => {
  expect(isTaken(value)).toBe(isSound)
})
