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
  ['shows to a person from before the launch', {}, true],
  ['stays away from one who joined at the launch', {accountCreatedAt: launchedAt}, false],
  ['ends when its days are over', {now: launchedAt + 30 * DAY}, false],
  ['ends at the first use without a limit', {useCount: 0}, false],
  ['stays below the limit of uses', {maxInteractions: 1, useCount: 0}, true],
  ['ends at the limit of uses', {maxInteractions: 1, useCount: 1}, false],
  ['never shows for an unknown feature', {accountCreatedAt: 0, userInteractionId: 'Chat'}, false],
])('the new badge %s', (_, fields, expected) =>
  expect(isFeatureNew({...albumBadge, ...fields})).toBe(expected),
)
