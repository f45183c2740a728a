import {access} from './access.ts'
import {describeViolation, findViolations} from './findViolations.ts'

it.each([
  ['a former leader keeps a place at an event for a role', 2],
  ['a new member has access without signing the waiver', 5],
  ['an old invitation link restores a removed role', 9],
  ['a guest banned by one of two hosting groups keeps the place', 202612608],
  ['a banned host is still notified of the event', 202613203],
  ['a former leader who had answered “maybe” sees the event', 202614023],
  ['a ban before a new account was created removes a later role', 202614422],
  ['a guest loses the place when the event’s role is deleted', 202613705],
])(
  'violates no access rule with a seed that once found that %s',
  async (_, firstSeed) => {
    const {violations} = await findViolations(access, {firstSeed, runs: 1})
    expect(violations.map(describeViolation)).toEqual([])
  },
  60_000,
)
