import {DAY} from '@/model/time/durations'
import {findMilestones} from './checkInMilestones'

const now = 100 * DAY

it.each([
  ['29 days ago is celebrated', 29, 'tenthCheckIn', true],
  ['31 days ago no longer is', 31, 'tenthCheckIn', false],
  ['still to end is not yet', -1, 'firstCheckIn', false],
  ['of a kind that this app lacks is not', 1, 'hundredthCheckIn', false],
])('a milestone at an event that ended %s', (_, daysAgo, variant, isCelebrated) => {
  const milestone = {eventEndsAt: now - daysAgo * DAY, eventId: 'run', variant}
  const found = findMilestones({checkInMilestoneByVariant: {[variant]: milestone}}, now)
  expect(found).toEqual(isCelebrated ? [milestone] : [])
})
