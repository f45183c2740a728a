import {isNudgeDue} from './nudgeRules'

const cutOff = 1000
const facts = {
  accountCreatedAt: 0,
  authPhoneNumber: '',
  country: 'US',
  impressions: undefined,
  impressionsLoaded: true,
  isTestBuild: false,
  userId: 'ada',
}

it.each([
  ['somebody without a number', {}, true],
  ['somebody with a number', {authPhoneNumber: '+12025550101'}, false],
  ['an account of three days', {accountCreatedAt: 1000}, true],
  ['a newer account', {accountCreatedAt: 1001}, false],
  ['the fifth time', {impressions: {count: 4, lastTimestamp: 1000}}, true],
  ['the sixth time', {impressions: {count: 5, lastTimestamp: 0}}, false],
  ['again within three days', {impressions: {count: 1, lastTimestamp: 1001}}, false],
  ['before the counters are known', {impressionsLoaded: false}, false],
  ['in an unknown country', {country: '_OTHER_'}, false],
  ['a visitor', {userId: ''}, false],
])('offers it to %s: %s', (_, change, expected) => {
  expect(isNudgeDue({...facts, ...change}, cutOff)).toBe(expected)
})
