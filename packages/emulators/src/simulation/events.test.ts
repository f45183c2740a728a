import {events} from './events.ts'
import {describeFinding, findViolations} from './histories.ts'

it('keeps what guests of a paid event were told, whatever happens around it', async () => {
  const {findings} = await findViolations(events, {firstSeed: 5000, histories: 50})
  expect(findings.map(describeFinding)).toEqual([])
}, 60_000)
