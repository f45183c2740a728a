import {openTestWorld} from '../../testWorld.ts'

const choir = 'sample-choir'
const leader = 'sample-leader'

let test: ReturnType<typeof openTestWorld>
beforeEach(() => {
  test = openTestWorld()
})

const ask = async (name: string, userId = leader, locale = 'en') => {
  await test.call(userId, name, {communityId: choir, locale})
  const [heading = '', ...rows] = (test.printed.at(-1) ?? '').split('\n')
  return {heading, rows}
}

it('exports payments as numbers that a spreadsheet can add up, including refunds', async () => {
  const {heading, rows} = await ask('members-exportPaymentData')
  expect(heading).toContain('leader@example.com')
  // Without the byte order mark, Excel misreads Japanese names.
  expect(rows[0]).toBe('\uFEFFDate,Name,For,Event,Amount,Currency')
  expect(rows.find(row => row.includes('Refund'))).toMatch(/,Refund,,-12,USD$/)
  const recent = rows.slice(1, 9).map(row => Number(row.split(',')[4]))
  expect(recent.reduce((sum, amount) => sum + amount)).toBe(91)
})

it('shows a placeholder for payers whose account was deleted', async () => {
  const {database} = test.world
  database.write({
    [`stripe/communityPayments/${choir}/old`]: {amountInCents: 700, payerUserId: 'sample-visitor'},
  })
  await test.call('sample-visitor', 'user-deleteAccount')
  const {rows} = await ask('members-exportPaymentData')
  expect(rows.find(row => row.endsWith(',7,USD'))).toBe(',Deleted account,,,7,USD')
})

it('escapes a name that looks like a formula', async () => {
  test.world.database.write({
    [`communityMembers/${choir}/sample-supporter/fullName`]: '=HYPERLINK("x")',
  })
  const {rows} = await ask('members-exportMemberData', leader, 'ja')
  expect(rows[0]).toContain('名前,メールアドレス')
  expect(rows.some(row => row.startsWith(`"'=HYPERLINK(`))).toBe(true)
})

it('sends an export once if the call is repeated after a lost response', async () => {
  const payload = {__context: {requestId: 'one'}, communityId: choir, locale: 'en'}
  await test.call(leader, 'members-exportPaymentData', payload)
  await test.call(leader, 'members-exportPaymentData', payload)
  expect(test.printed.filter(text => text.startsWith('E-mail to'))).toHaveLength(1)
})

it('exports answers to the group’s questions, in the caller’s language', async () => {
  test.world.database.write({
    [`communityProfiles/${choir}/newMemberSettings`]: {
      customQuestions: {q: 'Voice?'},
      gender: true,
    },
    [`communityMemberPrivateInfo/${choir}/sample-leader`]: {customResponses: {q: '-'}},
    [`communityMemberPrivateInfo/${choir}/sample-supporter`]: {
      customResponses: {q: 'Alto, low'},
      gender: 'nonBinary',
    },
  })
  const {rows} = await ask('members-exportMemberData', leader, 'ja')
  expect(rows[0]).toMatch(/,性別,Voice\?$/)
  expect(rows.some(row => row.endsWith(',ノンバイナリー,"Alto, low"'))).toBe(true)
  expect(rows.some(row => row.endsWith(',,-'))).toBe(true)
})

it('translates the admin role, but not a role that leaders have given the same name', async () => {
  test.world.database.write({[`communityRoles/${choir}/sample-accompanists/name`]: 'Admin'})
  const {rows} = await ask('members-exportMemberData', leader, 'ja')
  const roles = rows.slice(1).map(row => row.split(',')[4])
  expect(new Set(roles.filter(Boolean))).toEqual(new Set(['管理者', 'Admin']))
})

it('shows who hasn’t paid required dues, and who is exempt', async () => {
  const members = `communityMembers/${choir}`
  const exemptRole = `communityRoleMembers/${choir}/sample-accompanists`
  test.world.database.write({
    [`${exemptRole}/exempt`]: true,
    [`${members}/exempt`]: {fullName: 'Ana'},
    [`${members}/unpaid`]: {fullName: 'Ben'},
  })
  // Joining starts a free trial.
  test.world.database.write({[`stripe/subscriptions/membershipStatus/${choir}/unpaid`]: null})
  const {rows} = await ask('members-exportMemberData')
  expect(rows.find(row => row.startsWith('Ana'))).toMatch(/,Exempt(,|$)/)
  expect(rows.find(row => row.startsWith('Ben'))).toMatch(/,Not paid(,|$)/)
})

it('shows free trials with a chosen plan, and exemptions that started during a trial', async () => {
  const members = `communityMembers/${choir}`
  const subscriptions = 'stripe/subscriptions'
  // Joining starts a free trial.
  test.world.database.write({
    [`${members}/exempt`]: {fullName: 'Ana'},
    [`${members}/subscribed`]: {fullName: 'Ben'},
  })
  test.world.database.write({
    [`communityRoleMembers/${choir}/sample-accompanists/exempt`]: true,
    [`${subscriptions}/byGroup/${choir}/subscribed`]: {priceId: 'choir-singer', status: 'trialing'},
    [`${subscriptions}/membershipStatus/${choir}/subscribed/status`]: 'active',
  })
  const {rows} = await ask('members-exportMemberData')
  expect(rows.find(row => row.startsWith('Ana'))).toMatch(/,Exempt(,|$)/)
  expect(rows.find(row => row.startsWith('Ben'))).toMatch(/,Free trial(,|$)/)
})

it.each([
  ['a member who isn’t a leader', 'sample-supporter', 'lead'],
  ['a leader without an e-mail address', leader, 'e-mail'],
])('sends no export to %s', async (_, userId, reason) => {
  test.world.database.write({[`userSettings/${leader}/email`]: null})
  await expect(ask('members-exportMemberData', userId)).rejects.toThrow(reason)
  expect(test.printed.join()).not.toContain('E-mail to')
})
