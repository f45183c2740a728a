/*
 * Requires that the seeds 5000 to 5049 yield no violation; a failure lists each one's steps.
 */
import {events} from './events.ts'
import {describeViolation, findViolations} from './findViolations.ts'

it('violates no invariant of event payments in 50 random runs', async () => {
  const {violations} = await findViolations(events, {firstSeed: 5000, runs: 50})
  expect(violations.map(describeViolation)).toEqual([])
}, 60_000)
