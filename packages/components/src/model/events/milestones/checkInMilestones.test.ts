import {DAY} from '@/model/time/durations'
import {findMilestones} from './checkInMilestones'

const now = 100 * DAY

it.each([
  ['that ended 29 days ago is celebrated', 29, 'tenthCheckIn', true],
  ['that ended 31 days ago is ignored', 31, 'tenthCheckIn', false],
  ['that hasn’t ended is ignored', -1, 'firstCheckIn', false],
  ['with an unknown variant is ignored', 1, 'hundredthCheckIn', false],
])('a milestone at an event %s', (_, daysAgo, variant, isCelebrated) => {
  const milestone = {eventEndsAt: now - daysAgo * DAY, eventId: 'run', variant}
  const found = findMilestones({checkInMilestoneByVariant: {[variant]: milestone}}, now)
  expect(found).toEqual(isCelebrated ? [milestone] : [])
})
