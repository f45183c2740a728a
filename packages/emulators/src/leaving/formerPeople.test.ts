import {openTestWorld} from '../testWorld.ts'
import {samplePeople} from '../samples/samplePeople.ts'

const group = 'sample-runners'
const paidGroup = 'sample-choir'
const leader = samplePeople.leader.userId
const phoneNumber = '+12025550177'
const email = 'back@example.com'
const googleEmail = 'google@example.com'

async function openReturn() {
  const {call, world} = openTestWorld()
  const {accounts, database} = world
  const identities = [{email: googleEmail, providerId: 'google.com', rawId: 'g1'}]
  const {userId} = accounts.add({email, identities, phoneNumber})
  database.write({
    [`stripe/subscriptions/membershipStatus/${paidGroup}/${userId}`]: {status: 'trialing'},
    [`userSettings/${userId}`]: {email, firstName: 'Robin', phoneNumber},
  })
  const join = (id: string, communityId = group) => call(id, 'members-joinCommunity', {communityId})
  await join(userId)
  await call(leader, 'members-banMember', {communityId: group, memberId: userId})
  await call(leader, 'api-create', {type: 'userBlock', userId})
  return {accounts, call, database, join, userId}
}

const refused = {details: {reason: 'banned'}}

it.each([
  ['their number', {phoneNumber}],
  ['their address', {email}],
  ['the address of their Google login', {email: googleEmail}],
])('applies bans, blocks and used trials to a new account with %s', async (_, fields) => {
  const {accounts, call, database, join, userId} = await openReturn()
  await call(userId, 'user-deleteAccount')
  const kept = JSON.stringify(database.read('formerPeople'))
  for (const text of [userId, 'Robin', '2025550177', email, googleEmail])
    expect(kept).not.toContain(text)

  const back = accounts.add(fields).userId
  await expect(join(back)).rejects.toMatchObject(refused)
  await expect(join(back, paidGroup)).rejects.toMatchObject({code: 'failed-precondition'})
  expect(database.read(`userBlocks/${leader}/${back}`)).not.toBeNull()

  const other = accounts.add({phoneNumber: '+12025550178'}).userId
  await join(other)
  await join(other, paidGroup)
})

it.each([
  ['a ban', `communityBans/${group}`, 1],
  ['a block', `userBlocks/${leader}`, 1],
  ['a removal from a group', `takenRights/${group}`, {membership: 1}],
  ['a used trial', `stripe/subscriptions/membershipStatus/${paidGroup}`, {status: 'trialing'}],
])('applies %s to a new account, even if it is the only record', async (_, list, record) => {
  const {call, world} = openTestWorld()
  const {accounts, database} = world
  const {userId} = accounts.add({phoneNumber})
  database.write({[`${list}/${userId}`]: record, [`userSettings/${userId}/firstName`]: 'Robin'})
  await call(userId, 'user-deleteAccount')
  const back = accounts.add({phoneNumber}).userId
  expect(database.read(`${list}/${back}`)).not.toBeNull()
})

it('offers a voluntary membership again to a former supporter with a new account', async () => {
  const {call, world} = openTestWorld()
  const {accounts, database} = world
  const {userId} = accounts.add({phoneNumber})
  const membership = 'stripe/subscriptions/membershipStatus/sample-tea'
  database.write({[`${membership}/${userId}`]: {status: 'active'}})
  await call(userId, 'user-deleteAccount')
  expect(database.read(`${membership}/${accounts.add({phoneNumber}).userId}`)).toBeNull()
})

it('removes a banned user who confirms their former address only after joining', async () => {
  const {accounts, call, database, join, userId} = await openReturn()
  await call(userId, 'user-deleteAccount')
  const back = accounts.add({})
  await join(back.userId)
  accounts.update(back, {email})
  expect(database.read(`communityMembers/${group}/${back.userId}`)).toBeNull()
})

it('applies a ban to a second account that gets the user’s phone number', async () => {
  const {accounts, join, userId} = await openReturn()
  accounts.update(accounts.get(userId)!, {phoneNumber: undefined})
  await expect(join(accounts.add({phoneNumber}).userId)).rejects.toMatchObject(refused)
})

it('lifts a ban for all former addresses of a user', async () => {
  const {accounts, call, database, join, userId} = await openReturn()
  await call(userId, 'user-deleteAccount')
  const back = accounts.add({phoneNumber}).userId
  database.write({[`communityBans/${group}/${back}`]: null})
  await join(back)
  await call(back, 'user-deleteAccount')
  const again = accounts.add({email}).userId
  expect(await join(again)).toMatchObject({member: {id: again}})
})

it('applies a ban to a second account with a former address of the first', async () => {
  const {accounts, join, userId} = await openReturn()
  accounts.update(accounts.get(userId)!, {email: 'new@example.com'})
  const second = accounts.add({email}).userId
  await expect(join(second)).rejects.toMatchObject(refused)
})

it('replaces a former phone number in the user’s settings', async () => {
  const {accounts, database, userId} = await openReturn()
  const settings = `userSettings/${userId}`
  accounts.update(accounts.get(userId)!, {phoneNumber: '+12025550178'})
  expect(database.read(`${settings}/phoneNumber`)).toBe('+12025550178')
  expect(database.read(`${settings}/email`)).toBe(email)
})

it('keeps a ban lifted when the user returns to a former phone number', async () => {
  const {accounts, database, join, userId} = await openReturn()
  const account = accounts.get(userId)!
  accounts.update(account, {email: undefined})
  for (const end of ['8', '9']) accounts.update(account, {phoneNumber: `+1202555017${end}`})
  database.write({
    [`communityBans/${group}/${userId}`]: null,
    [`userBlocks/${leader}/${userId}`]: null,
  })
  accounts.update(account, {phoneNumber})
  await join(userId)
  expect(database.read(`userBlocks/${leader}/${userId}`)).toBeNull()
})
