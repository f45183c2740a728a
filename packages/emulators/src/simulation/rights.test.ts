import {describeFinding, findViolations} from './histories.ts'
import {rights} from './rights.ts'

it.each([
  ['a former leader at an event for others', 2],
  ['a newcomer who has signed nothing', 5],
  ['a role that came back by an old link', 9],
  ['a place for whom one of two groups had banned', 202612608],
  ['a former host who heard of the event', 202613203],
  ['a former leader who had thought of coming', 202614023],
  ['a role that was lost with a new account', 202614422],
  ['a place that went with a deleted role', 202613705],
])(
  'plays the weeks that have found %s',
  async (_, firstSeed) => {
    const {findings} = await findViolations(rights, {firstSeed, histories: 1})
    expect(findings.map(describeFinding)).toEqual([])
  },
  60_000,
)
