import {isNudgeDue} from './nudgeRules'

const cutOff = 1000
const state = {
  accountCreatedAt: 0,
  authPhoneNumber: '',
  country: 'US',
  impressions: undefined,
  impressionsLoaded: true,
  isTestBuild: false,
  userId: 'ada',
}

it.each([
  ['a user without a number', {}, true],
  ['a user with a number', {authPhoneNumber: '+12025550101'}, false],
  ['a three-day-old account', {accountCreatedAt: 1000}, true],
  ['a newer account', {accountCreatedAt: 1001}, false],
  ['a user who has seen it four times', {impressions: {count: 4, lastTimestamp: 1000}}, true],
  ['a user who has seen it five times', {impressions: {count: 5, lastTimestamp: 0}}, false],
  [
    'a user who has seen it within three days',
    {impressions: {count: 1, lastTimestamp: 1001}},
    false,
  ],
  ['a user whose counters are loading', {impressionsLoaded: false}, false],
  ['a user in an unsupported country', {country: '_OTHER_'}, false],
  ['a visitor', {userId: ''}, false],
])('the dialog is due for %s: %s', (_, change, expected) => {
  expect(isNudgeDue({...state, ...change}, cutOff)).toBe(expected)
})
