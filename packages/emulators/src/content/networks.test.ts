import {isAllowed} from '../accessRules.ts'
import {leaveGroup} from '../records/groupMembers.ts'
import {openFoundedGroup, personOf} from '../testWorld.ts'

/** Creates a network of two groups. Only the first group's leader belongs to the network itself. */
async function openNetwork() {
  const founded = await openFoundedGroup()
  const {call, group, leader, member, world} = founded
  const {communityId: other} = await call<{communityId: string}>(
    member,
    'community-createCommunity',
    {name: 'Early birds'},
  )
  world.database.write({
    'networks/n1': {communityIds: {[group]: true, [other]: true}, visibleName: 'Walkers'},
    [`userSettings/${leader}/networks/n1`]: true,
  })
  const create = (userId: string, fields: object) =>
    call<string>(userId, 'api-create', {benefit: {url: '', ...fields}, type: 'benefit'})
  const order = async (userId: string, communityId: string) => {
    const payload = {communityId, type: 'communityState'}
    const {benefits} = await call<{benefits: {name: string}[]}>(userId, 'api-fetch', payload)
    return benefits.map(({name}) => name).join(' ')
  }
  return {...founded, create, order, other}
}

it('orders shared benefits separately in each group', async () => {
  const {call, create, group, leader, member, order, other} = await openNetwork()
  await create(member, {communityId: other, name: 'Tea'})
  await create(member, {communityId: other, name: 'Cake'})
  const shoes = await create(leader, {communityId: group, name: 'Shoes'})
  const shared = await create(leader, {name: 'Lamps', networkId: 'n1'})
  expect(await order(member, other)).toBe('Tea Cake Lamps')
  const swap = {communityId: group, contentType: 'benefits', itemId: shared, otherItemId: shoes}
  await call(leader, 'content-swapItemsOrder', swap)
  expect(await order(leader, group)).toBe('Lamps Shoes')
  expect(await order(member, other)).toBe('Tea Cake Lamps')
  await create(leader, {communityId: group, name: 'Bags'})
  expect(await order(leader, group)).toBe('Lamps Shoes Bags')
})

it('lets editors of one group edit shared pages and benefits, but not add any', async () => {
  const {call, create, leader, member, world} = await openNetwork()
  const benefitId = await create(leader, {name: 'Lamps', networkId: 'n1'})
  const benefit = {name: 'Lanterns', networkId: 'n1', url: ''}
  await call(member, 'api-update', {benefit, benefitId, type: 'benefit'})
  await expect(create(member, benefit)).rejects.toThrow('edit benefits')

  const page = {networkId: 'n1', ownerId: leader, title: 'Routes'}
  world.database.write({'documents/p1': page})
  const mayWrite = (userId: string, path: string, value: unknown) =>
    isAllowed(world, 'write', path.split('/'), personOf(userId), value)
  expect(mayWrite(member, 'documents/p1/title', 'Ways')).toBe(true)
  expect(mayWrite(member, 'documents/p2', {...page, ownerId: member})).toBe(false)
  expect(mayWrite(leader, 'documents/p2', page)).toBe(true)
  expect(mayWrite('sample-supporter', 'documents/p1/title', 'Ways')).toBe(false)
})

it('shows a shared benefit’s code to holders of the chosen role only', async () => {
  const {call, create, group, leader, other, visitor} = await openNetwork()
  const role = {communityId: group, name: 'Students', type: 'role', userIds: [visitor]}
  const roleId = await call<string>(leader, 'api-create', role)
  await create(leader, {
    discount: {code: 'LAMP20'},
    name: 'Lamps',
    networkId: 'n1',
    roleIds: {[roleId]: true},
    type: 'exclusive',
  })
  const readCode = async (userId: string, communityId: string) => {
    const payload = {communityId, type: 'communityState'}
    type State = {benefits: {discount?: {code?: string}}[]}
    return (await call<State>(userId, 'api-fetch', payload)).benefits[0]?.discount?.code
  }
  expect(await readCode(visitor, group)).toBe('LAMP20')
  await call('sample-supporter', 'members-joinCommunity', {communityId: other})
  expect(await readCode('sample-supporter', other)).toBeUndefined()
})

it('updates the benefit when a retried request has changed values', async () => {
  const {call, group, leader, order} = await openNetwork()
  for (const name of ['Tea', 'Cake']) {
    const benefit = {communityId: group, name, url: ''}
    await call(leader, 'api-create', {benefit, requestId: 'form', type: 'benefit'})
  }
  expect(await order(leader, group)).toBe('Cake')
})

it('notifies a member of several groups only once about a shared benefit', async () => {
  const {create, leader, member, world} = await openNetwork()
  const pushes: string[] = []
  world.database.write({[`userDevices/${member}/phone/notificationToken`]: 'phone'})
  world.sendPush = token => {
    pushes.push(token)
    return 'sent'
  }
  await create(leader, {name: 'Lamps', networkId: 'n1'})
  expect(pushes).toEqual(['phone'])
})

it('opens a benefit’s chat to users who can see the benefit, and deletes it with the benefit', async () => {
  const {call, create, group, leader, member, visitor, world} = await openNetwork()
  const threadId = await create(leader, {communityId: group, name: 'Lamps'})
  const join = (userId: string) =>
    world.database.write({[`chatMembers/${threadId}/members/${userId}/joinTimestamp`]: Date.now()})
  const chatsOf = (userId: string) =>
    Object.keys(world.database.read<object>(`userChatState/benefit/${userId}`) ?? {})
  const move = (fields: object) => {
    const benefit = {name: 'Lamps', url: '', ...fields}
    return call(leader, 'api-update', {benefit, benefitId: threadId, type: 'benefit'})
  }
  leaveGroup(world.database, group, member)
  await move({communityId: null, networkId: 'n1'})
  const info = await call(member, 'threads-fetchThreadInfo', {threadId})
  expect(info).toMatchObject({hasPermission: true})
  for (const userId of [member, visitor]) join(userId)
  expect([leader, member, visitor].map(chatsOf)).toEqual([[threadId], [threadId], [threadId]])

  await move({communityId: group, networkId: null})
  expect([chatsOf(member), chatsOf(visitor)]).toEqual([[], [threadId]])
  await call(leader, 'api-remove', {benefitId: threadId, type: 'benefit'})
  expect(chatsOf(visitor)).toEqual([])
})

it('links a shared benefit’s chat to each member’s own group, and lets all groups’ leaders moderate it', async () => {
  const {call, create, group, leader, member, other, world} = await openNetwork()
  const threadId = await create(leader, {name: 'Lamps', networkId: 'n1'})
  for (const userId of [leader, member]) {
    world.database.write({[`chatMembers/${threadId}/members/${userId}/joinTimestamp`]: 1})
  }
  await call(member, 'api-remove', {communityId: group, type: 'communityMember'})
  const readChatGroup = (userId: string) =>
    world.database.read(`userChatState/benefit/${userId}/${threadId}/communityId`)
  expect([readChatGroup(leader), readChatGroup(member)]).toEqual([group, other])
  const message = {content: 'Who has a key?', ownerId: leader}
  await call(leader, 'chat-sendNewMessage', {message, messageId: 'm1', threadId})
  const path = ['deletions', 'privateChatScoped', threadId, 'd1']
  const deletion = {messageId: 'm1', ownerId: member, timestamp: Date.now()}
  expect(isAllowed(world, 'write', path, personOf(member), deletion)).toBe(true)
})
