import {describeFinding, findViolations} from './histories.ts'
import {memberships} from './memberships.ts'

it('keeps what members are told about their money, their access and their roles', async () => {
  const {findings} = await findViolations(memberships, {firstSeed: 1, histories: 60})
  expect(findings.map(describeFinding)).toEqual([])
}, 60_000)
