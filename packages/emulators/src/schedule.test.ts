import {runSchedule} from './schedule.ts'
import {openTestWorld} from './testWorld.ts'

it('runs the other tasks when one fails', () => {
  const {world} = openTestWorld()
  const failures = jest.spyOn(console, 'error').mockImplementation()
  const {database} = world
  const weekly = {recurrenceInterval: 1, recurrenceUnits: 'weeks'}
  database.write({
    'events/v2/broken': {...weekly, name: 'Broken', timestamp: 0.5},
    'stripe/subscriptions/membershipStatus/sample-choir/somebody': {
      currentPeriodEndTimestamp: 1,
      status: 'trialing',
    },
  })
  runSchedule(world)()
  expect(failures).toHaveBeenCalled()
  const status = 'stripe/subscriptions/membershipStatus/sample-choir/somebody/status'
  expect(database.read(status)).toBe('trial_expired')
  failures.mockRestore()
})
