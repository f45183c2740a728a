import {DAY} from '@/model/time/durations'
import {isFeatureNew} from './newBadgeRules'

const launchedAt = 1702596073000

const albumBadge = {
  accountCreatedAt: launchedAt - 1,
  durationDays: 30,
  now: launchedAt + 28 * DAY,
  userInteractionId: 'Album_Open',
}

it.each([
  ['shows to a user who signed up before the launch', {}, true],
  ['is hidden from a user who signed up at the launch', {accountCreatedAt: launchedAt}, false],
  ['is hidden after its number of days', {now: launchedAt + 30 * DAY}, false],
  ['is hidden after the first use if there is no limit', {useCount: 0}, false],
  ['shows while the number of uses is below the limit', {maxInteractions: 1, useCount: 0}, true],
  ['is hidden when the limit of uses is reached', {maxInteractions: 1, useCount: 1}, false],
  ['is hidden for an unknown feature', {accountCreatedAt: 0, userInteractionId: 'Chat'}, false],
])('the new badge %s', (_, fields, expected) =>
  expect(isFeatureNew({...albumBadge, ...fields})).toBe(expected),
)
