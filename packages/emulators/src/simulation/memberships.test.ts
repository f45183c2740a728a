import {describeViolation, findViolations} from './findViolations.ts'
import {memberships} from './memberships.ts'

it('violates no invariant of paid memberships in 60 random runs', async () => {
  const {violations} = await findViolations(memberships, {firstSeed: 1, runs: 60})
  expect(violations.map(describeViolation)).toEqual([])
}, 60_000)
