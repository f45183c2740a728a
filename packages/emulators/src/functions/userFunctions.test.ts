import {HOUR} from '../durations.ts'
import {readsJapanese} from '../records/readerLanguage.ts'
import {runSignIn} from '../signIn/signInServer.ts'
import {openTestWorld} from '../testWorld.ts'
import {samplePeople} from '../samples/samplePeople.ts'
import {runFunction} from './functionsServer.ts'

const {leader, member} = samplePeople
let {world} = openTestWorld()

const personOf = (userId: string) => {
  const token = world.accounts.signIn(world.accounts.get(userId)!, 'password').idToken
  return {person: world.accounts.findPerson(token), token}
}
const call = (userId: string, name: string, data: object) =>
  runFunction(name, {data}, {person: personOf(userId).person, world})
const read = <Value>(path: string) => world.database.read<Value>(path)

beforeEach(() => {
  ;({world} = openTestWorld())
})
afterEach(() => jest.restoreAllMocks())

it('deletes all data of a deleted account, and appoints new leaders of its groups', async () => {
  const {token} = personOf(leader.userId)
  await call(leader.userId, 'user-deleteAccount', {})
  expect(JSON.stringify(world.database.get([]))).not.toContain(leader.lastName)
  expect(world.accounts.findPerson(token)).toBeNull()
  expect(read(`userProfiles/${leader.userId}`)).toBeNull()
  for (const groupId of ['sample-runners', 'sample-garden']) {
    const [newLeaderId = ''] = Object.keys(
      read<object>(`communityProfiles/${groupId}/leadUserIds`) ?? {},
    )
    expect(read(`communityMembers/${groupId}/${newLeaderId}/isLead`)).toBe(true)
  }
})

it('rejects a pending request to join a group after the account was deleted', async () => {
  const [group, {userId}] = ['sample-exchange', samplePeople.visitor]
  const {person} = personOf(userId)
  world.faults.set('members-joinCommunity', {code: '', delay: 50, times: 1})
  const joining = runFunction(
    'members-joinCommunity',
    {data: {communityId: group}},
    {person, world},
  )
  await call(userId, 'user-deleteAccount', {})
  await expect(joining).rejects.toMatchObject({code: 'unauthenticated'})
  const records = ['communityMembers', 'communityProspects'].map(list =>
    read(`${list}/${group}/${userId}`),
  )
  expect([...records, read(`userSettings/${userId}`)]).toEqual([null, null, null])
})

it('writes in the language of the device used last, not of an open page that refreshes its lists', async () => {
  const send = (locale: string, name: string, data: object) =>
    call(member.userId, name, {...data, __context: {locale}})
  await send('ja-JP', 'inbox-markOneRead', {notificationId: 'event_e1'})
  await send('en-US', 'api-fetch', {type: 'myEvents'})
  expect(readsJapanese(world.database, member.userId)).toBe(true)
})

describe('profile photos', () => {
  const photo = (order: number, id: string) => ({[id]: {order, url: `https://example.com/${id}`}})
  const change = (profilePhotoCommands: object) =>
    call(member.userId, 'user-updateUserSettings', {profilePhotoCommands, settings: {}})
  const readPositions = () => {
    const photos = read<Record<string, {order: number}>>(
      `userSettings/${member.userId}/profilePhotos`,
    )
    return Object.fromEntries(Object.entries(photos ?? {}).map(([id, {order}]) => [id, order]))
  }

  it('occupy six positions, even after concurrent changes', async () => {
    const [first = ''] = Object.keys(readPositions())
    await change({add: {...photo(2, 'b'), ...photo(3, 'c')}})
    await change({move: photo(1, 'c')})
    expect(readPositions()).toEqual({[first]: 3, b: 2, c: 1})
    await change({add: photo(2, 'd')})
    expect(readPositions()).toEqual({[first]: 3, c: 1, d: 2})
    await expect(change({add: photo(7, 'e')})).rejects.toThrow('between 1 and 6')
    await expect(change({add: {...photo(4, 'e'), ...photo(4, 'f')}})).rejects.toThrow(
      'same position',
    )
  })

  it('replace the single photo of an old account, also once they are deleted', async () => {
    const settings = `userSettings/${member.userId}`
    world.database.write({
      [`${settings}/avatar`]: 'https://example.com/old',
      [`${settings}/profilePhotos`]: photo(1, 'a'),
    })
    await change({delete: photo(1, 'a')})
    expect(read(`userProfiles/${member.userId}/profilePictureUrl`)).toBe('')
  })
})

it('signs out other devices when the password or e-mail address changes', () => {
  const account = world.accounts.get(leader.userId)!
  const other = world.accounts.signIn(account, 'phone')
  const {idToken} = world.accounts.signIn(account, 'password')
  const answer = runSignIn('update', {
    body: {idToken, password: 'something new'},
    world,
  }) as {refreshToken: string}
  expect(world.accounts.refresh(other.refreshToken)).toBeNull()
  expect(world.accounts.refresh(answer.refreshToken)).not.toBeNull()
})

it('sends a changed e-mail address to leaders of the user’s groups and pending requests', async () => {
  const communityId = 'sample-garden'
  const responses = {email: 'typo@example.com'}
  await call(member.userId, 'members-savePrivateInfo', {communityId, responses})
  await call(member.userId, 'members-requestToJoin', {communityId})
  for (const {userId} of [leader, member]) {
    const email = `new-${userId}@example.com`
    await call(userId, 'user-updateUserSettings', {settings: {email}})
    expect(read(`communityMemberPrivateInfo/${communityId}/${userId}/email`)).toBe(email)
  }
})

const nextYear = new Date().getUTCFullYear() + 1

it.each([
  [{memberSinceMonth: 'Maybe'}, 'invalid-argument'],
  [{memberSinceYear: nextYear + 1}, 'invalid-argument'],
  [{memberSinceMonth: 'Jan', memberSinceYear: nextYear}, undefined],
])('checks the join date %j when the new year has begun in Tokyo only', async (data, code) => {
  jest.spyOn(Date, 'now').mockReturnValue(Date.UTC(nextYear, 0) - HOUR)
  const change = {communityId: 'sample-runners', type: 'communityMember', ...data}
  const error = await call(member.userId, 'api-update', change).catch((reason: unknown) => reason)
  expect((error as {code?: string} | null)?.code).toBe(code)
})
