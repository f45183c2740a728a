import {runMigrations} from '../../migrations.ts'
import {isAllowed} from '../../accessRules.ts'
import {downloadUrl, storeFile} from '../../media/storedFiles.ts'
import {setMembersVisible} from '../../records/groupMembers.ts'
import {openTestWorld, personOf} from '../../testWorld.ts'
import {samplePeople} from '../../samples/samplePeople.ts'

const communityId = 'sample-runners'
const captains = 'sample-captains'
const leader = samplePeople.leader.userId
const member = samplePeople.member.userId
const [holder, newcomer, picked] = [
  'sample-neighbour-11',
  'sample-neighbour-02',
  'sample-neighbour-04',
]

let {call, world} = openTestWorld()
const read = <Value>(path: string) => world.database.read<Value>(path)
const listParticipants = (threadId: string) =>
  Object.keys(read<object>(`chatMembers/${threadId}/members`) ?? {}).toSorted()

const startPrivateTopic = async (fields: object = {}) => {
  const topic = {communityId, roleIds: [captains], title: 'Relay', userIds: [picked], ...fields}
  const {threadId} = await call<{threadId: string}>(leader, 'chat-createCommunityChat', topic)
  return threadId
}
const setHolders = (userIds: string[]) =>
  call(leader, 'api-update', {name: 'Captains', roleId: captains, type: 'role', userIds})

beforeEach(() => {
  ;({call, world} = openTestWorld())
})

describe('private topic with a role', () => {
  it('includes all holders of the role while they have it', async () => {
    const threadId = await startPrivateTopic()
    expect(listParticipants(threadId)).toContain(holder)
    await setHolders([newcomer, picked])
    expect(listParticipants(threadId)).toEqual([leader, newcomer, picked].toSorted())
    // This participant was also added individually.
    await setHolders([])
    expect(listParticipants(threadId)).toEqual([leader, picked].toSorted())
  })

  it('includes the right users when several holders and roles change in one write', async () => {
    const role = {communityId, name: 'Board', type: 'role', userIds: [picked]}
    const board = await call<string>(leader, 'api-create', role)
    await setHolders([holder])
    const threadIds = [await startPrivateTopic(), await startPrivateTopic({roleIds: [board]})]
    const holders = `communityRoleMembers/${communityId}`
    world.database.write({
      [`${holders}/${captains}/${holder}`]: null,
      [`${holders}/${captains}/${newcomer}`]: true,
      [`${holders}/${board}/${newcomer}`]: true,
    })
    const expected = [leader, newcomer, picked].toSorted()
    expect(threadIds.map(listParticipants)).toEqual([expected, expected])
  })

  it('lets only leaders add a secret role, which would reveal its holders', async () => {
    const role = {communityId, name: 'Board', secret: true, type: 'role', userIds: [picked]}
    const secretRoleId = await call<string>(leader, 'api-create', role)
    await call(leader, 'api-update', {communityId, type: 'rolePermissions'})
    const start = (userId: string) =>
      call(userId, 'chat-createCommunityChat', {
        communityId,
        roleIds: [secretRoleId],
        title: 'Who?',
      })
    await expect(start(holder)).rejects.toMatchObject({code: 'permission-denied'})
    await expect(start(leader)).resolves.toHaveProperty('threadId')
    const own = {communityId, title: 'Relay'}
    const {threadId} = await call<{threadId: string}>(holder, 'chat-createCommunityChat', own)
    const change = call(holder, 'chat-updateChat', {addedRoleIds: [secretRoleId], threadId})
    await expect(change).rejects.toMatchObject({code: 'permission-denied'})
  })

  it('doesn’t add holders again who have left the topic', async () => {
    const threadId = await startPrivateTopic()
    await call(holder, 'api-remove', {threadId, type: 'chatMember', userId: holder})
    await setHolders([holder, newcomer])
    expect(listParticipants(threadId)).toEqual([leader, newcomer, picked].toSorted())
  })

  it('adds a holder again who blocks and then unblocks the topic’s owner', async () => {
    const threadId = await startPrivateTopic()
    const message = {content: 'Who runs?', ownerId: leader}
    await call(leader, 'chat-sendNewMessage', {message, messageId: 'm1', threadId})
    const block = {type: 'userBlock', userId: leader}
    const isParticipant = () => listParticipants(threadId).includes(holder)
    const seen = [isParticipant()]
    for (const change of ['api-create', 'api-remove']) {
      await call(holder, change, block)
      seen.push(isParticipant())
    }
    expect(seen).toEqual([true, false, true])
    // Participants who have left aren't added by unblocking.
    await call(holder, 'api-remove', {threadId, type: 'chatMember', userId: holder})
    for (const change of ['api-create', 'api-remove']) await call(holder, change, block)
    expect(isParticipant()).toBe(false)
  })

  it('removes the holders when the role is removed from the topic', async () => {
    const threadId = await startPrivateTopic()
    await call(leader, 'chat-updateChat', {removedRoleIds: [captains], threadId})
    expect(listParticipants(threadId)).toEqual([leader, picked].toSorted())
  })
})

it('removes the quote of a private topic’s message from the inbox of a removed participant', async () => {
  const threadId = await startPrivateTopic()
  const mentions = {[holder]: {fullName: 'Holder'}, [picked]: {fullName: 'Picked'}}
  const message = {content: 'Don’t tell Lee', mentions, ownerId: leader}
  await call(leader, 'chat-sendNewMessage', {message, messageId: 'm1', threadId})
  const hasQuote = (userId: string) =>
    read(`inbox/notifications/${userId}/thread_${threadId}`) !== null
  expect([holder, picked].map(hasQuote)).toEqual([true, true])
  await call(leader, 'chat-updateChat', {removedUserIds: [picked], threadId})
  expect([holder, picked].map(hasQuote)).toEqual([true, false])
})

it('creates one topic if the same request is sent repeatedly', async () => {
  const ids = [
    await startPrivateTopic({requestId: 'r1'}),
    await startPrivateTopic({requestId: 'r1'}),
  ]
  expect(ids[0]).toBe(ids[1])
  expect(await startPrivateTopic({requestId: 'r2'})).not.toBe(ids[0])
})

describe('editing a form after a lost response', () => {
  type Chat = {threadId: string; threadType: string}
  const listPeople = (threadId: string) =>
    [
      ...listParticipants(threadId),
      ...Object.keys(read<object>(`threadMembers/${communityId}/${threadId}`) ?? {}),
    ].toSorted()
  const readWords = (threadId: string) =>
    [`chatMessages/${threadId}`, `messages/${communityId}/${threadId}`].flatMap(path =>
      Object.values(read<Record<string, {content?: string}>>(path) ?? {}).map(
        ({content}) => content,
      ),
    )
  const countChats = () => Object.keys(read<object>('threads') ?? {}).length
  const form = {
    communityId,
    message: 'Who runs?',
    requestId: 'form',
    title: 'Relay',
    userIds: [leader, picked],
  }

  it.each([
    ['threads-createTopic', {}, [newcomer]],
    // `picked` was added individually at first, and also holds the role that is added later.
    ['chat-createCommunityChat', {roleIds: [captains]}, [holder, newcomer, picked]],
  ])(
    'updates the topic created by %s without notifying anybody twice',
    async (name, more, people) => {
      world.database.write({
        [`communityRoleMembers/${communityId}/${captains}`]: {[holder]: true, [picked]: true},
        [`userDevices/${member}/phone/notificationToken`]: 'member',
        [`userDevices/${picked}/phone/notificationToken`]: 'picked',
      })
      const sendPush = jest.fn(() => 'sent' as const)
      world.sendPush = sendPush
      const first = await call<Chat>(leader, name, form)
      const [chats, calls] = [countChats(), sendPush.mock.calls.length]
      const changed = {...form, ...more, message: 'Who runs on?', title: 'Relays'}
      const retry = () => call<Chat>(leader, name, {...changed, userIds: [newcomer]})
      expect([await retry(), await retry()]).toEqual([first, first])
      expect([countChats(), sendPush.mock.calls.length]).toEqual([chats, calls])
      expect(calls).toBeGreaterThan(0)
      expect(read(`threads/${first.threadId}/name`)).toBe('Relays')
      expect(listPeople(first.threadId)).toEqual([leader, ...people].toSorted())
      expect(readWords(first.threadId)).toEqual(['Who runs on?'])
    },
  )

  it('leaves a public topic unchanged if the form now asks for a private one', async () => {
    const first = await call<Chat>(leader, 'threads-createTopic', form)
    const secret = {...form, message: 'A surprise for Ann!', title: 'Surprise'}
    expect(await call(leader, 'chat-createCommunityChat', secret)).toEqual(first)
    expect(first.threadType).toBe('communityThread')
    expect(read(`threads/${first.threadId}/name`)).toBe('Relay')
    expect(readWords(first.threadId)).toEqual(['Who runs?'])
  })

  it('updates the participants of a chat', async () => {
    const start = (userIds: string[]) =>
      call<Chat>(leader, 'chat-createNewChat', {requestId: 'form', userIds})
    const first = await start([member, picked])
    expect(await start([member, newcomer])).toEqual(first)
    expect(listParticipants(first.threadId)).toEqual([leader, member, newcomer].toSorted())
  })
})

it.each([
  ['has left it', (threadId: string) => ['api-remove', {threadId, type: 'chatMember'}] as const],
  ['has blocked them', () => ['api-create', {type: 'userBlock', userId: leader}] as const],
])('names a direct chat after the other user, who %s', async (_, leave) => {
  const start = {userIds: [newcomer]}
  const {threadId} = await call<{threadId: string}>(leader, 'chat-createNewChat', start)
  const [name, data] = leave(threadId)
  await call(newcomer, name, {userId: newcomer, ...data})
  const readChatName = () => read(`userChatState/direct/${leader}/${threadId}/chatName`)
  const before = readChatName()
  world.database.write({[`userSettings/${leader}/fullName`]: 'Maya L.'})
  expect([readChatName(), before]).toEqual([before, read(`userSettings/${newcomer}/fullName`)])
  world.database.write({[`userSettings/${newcomer}/fullName`]: 'Bo Vale'})
  expect(readChatName()).toBe('Bo Vale')
  await call(newcomer, 'user-deleteAccount')
  expect(readChatName()).toBe('Deleted account')
})

it('deletes a message’s pictures from storage, for all participants', async () => {
  const place = {threadId: 'sample-captains-table'}
  const send = (messageId: string, mediaId: string) => {
    const name = `privateChats/photos/${place.threadId}/${mediaId}`
    const file = {bucket: 'b', bytes: Buffer.from('x'), contentType: 'image/png', name}
    const url = downloadUrl(world, storeFile(world, {...file, ownerId: holder}))
    const message = {media: {[mediaId]: {contentType: 'image/png', url}}, ownerId: holder}
    return call(holder, 'chat-sendNewMessage', {...place, message, messageId})
  }
  await send('m1', 'p1')
  await send('m2', 'p2')
  const messageWithTakenMediaId = {media: {p2: {url: 'https://a'}}, ownerId: leader}
  await expect(
    call(leader, 'chat-sendNewMessage', {
      ...place,
      message: messageWithTakenMediaId,
      messageId: 'm3',
    }),
  ).rejects.toThrow('taken')
  const deletions = `deletions/privateChatScoped/${place.threadId}`
  world.database.write({[`${deletions}/d1`]: {messageId: 'm1', ownerId: holder}})
  expect(Object.keys(read<object>(`chatPhotos/${place.threadId}`) ?? {})).toEqual(['p2'])
  const stored = () => [...world.files.values()].map(({name}) => name.slice(-2))
  expect(stored()).toEqual(['p2'])
  await call(leader, 'api-remove', {...place, communityId, type: 'topic'})
  expect(stored()).toEqual([])
})

it('stores the preview image of a video, and deletes both with the message', async () => {
  const threadId = 'sample-captains-table'
  const name = `privateChats/photos/${threadId}/v1`
  const file = {bucket: 'b', bytes: Buffer.from('x'), contentType: 'video/mp4', name}
  const url = downloadUrl(world, storeFile(world, {...file, ownerId: holder}))
  await call(holder, 'chat-sendNewMessage', {
    mediaThumbnails: {v1: {url: 'data:image/jpeg;base64,AAAA'}},
    message: {media: {v1: {contentType: 'video/mp4', url}}, ownerId: holder},
    messageId: 'm1',
    threadId,
  })
  const stored = () => [...world.files.values()].map(({contentType}) => contentType)
  expect(stored()).toEqual(['video/mp4', 'image/jpeg'])
  const still = read<string>(`chatMessages/${threadId}/m1/media/v1/thumbnail/url`)
  expect(still).toContain(encodeURIComponent(`${name}.still`))
  expect(read(`chatPhotos/${threadId}/v1/imageHighRes/url`)).toBe(still)
  const deletion = {messageId: 'm1', ownerId: holder}
  world.database.write({[`deletions/privateChatScoped/${threadId}/d1`]: deletion})
  expect(stored()).toEqual([])
})

it('rejects messages from a blocked user until they are unblocked', async () => {
  const start = () => call<{threadId: string}>(leader, 'chat-createNewChat', {userIds: [newcomer]})
  const {threadId} = await start()
  const write = (messageId: string) => {
    const message = {content: 'Hello?', ownerId: newcomer}
    return call(newcomer, 'chat-sendNewMessage', {message, messageId, threadId})
  }
  await write('m1')
  const block = {type: 'userBlock', userId: newcomer}
  expect(await call(leader, 'api-create', block)).toBe(threadId)
  await expect(write('m2')).rejects.toMatchObject({code: 'permission-denied'})
  expect(read(`userChatState/direct/${leader}/${threadId}`)).toBeNull()
  await call(leader, 'api-remove', block)
  expect((await start()).threadId).toBe(threadId)
  await write('m3')
  const messages = Object.keys(read<object>(`chatMessages/${threadId}`) ?? {})
  expect(messages.filter(id => /^m\d$/.test(id))).toEqual(['m1', 'm3'])
})

it.each([
  ['an object as its text', {content: {a: 1}, media: {m1: {}}}],
  ['invalid media', {media: {m1: 'picture'}}],
  ['a number as a picture’s id', {media: {1: {url: 'a.png'}}}],
  ['an object as a picture’s URL', {media: {m1: {url: {a: 1}}}}],
  ['a string as its flags', {content: 'Hi', flags: 'announce'}],
  ['an unknown field', {constructor: 'x', content: 'Hi'}],
  ['neither text nor media', {media: {}}],
  ['only spaces', {content: ' '}],
])('rejects a message with %s', async (_, fields) => {
  const message = {ownerId: member, ...fields}
  const data = {message, messageId: 'broken', threadId: 'sample-saturdays'}
  await expect(call(member, 'threads-sendNewMessage', data)).rejects.toMatchObject({
    code: 'invalid-argument',
  })
  expect(read(`messages/${communityId}/sample-saturdays/broken`)).toBeNull()
})

it('doesn’t add members to a topic who have blocked its owner', async () => {
  await call(leader, 'api-update', {communityId, type: 'rolePermissions'})
  await call(holder, 'api-create', {type: 'userBlock', userId: picked})
  const start = {communityId, message: 'Hello?', roleIds: [captains], title: 'Relay'}
  const userIds = [holder, newcomer]
  const {threadId} = await call<{threadId: string}>(picked, 'chat-createCommunityChat', {
    ...start,
    userIds,
  })
  await call(picked, 'chat-updateChat', {addedUserIds: [holder], threadId})
  expect(listParticipants(threadId)).toContain(newcomer)
  expect(listParticipants(threadId)).not.toContain(holder)
  const topic = {communityId, title: 'Relay', userIds}
  const {threadId: topicId} = await call<{threadId: string}>(picked, 'threads-createTopic', topic)
  const subscribers = Object.keys(read<object>(`threadMembers/${communityId}/${topicId}`) ?? {})
  expect(subscribers.toSorted()).toEqual([newcomer, picked].toSorted())
  const readNotification = (userId: string) =>
    read(`inbox/notifications/${userId}/thread_${topicId}`)
  expect([readNotification(holder) !== null, readNotification(leader) !== null]).toEqual([
    false,
    true,
  ])
})

it('counts a poll as unread, like a message, until it is deleted', async () => {
  const options = {a: {order: 1, text: 'Pier'}, b: {order: 2, text: 'Café'}}
  const createPoll = (pollId: string, place: object) =>
    call(leader, 'api-create', {
      poll: {options, question: 'Where?', ...place},
      pollId,
      type: 'poll',
    })
  const threadId = await startPrivateTopic()
  await createPoll('p1', {chatId: threadId})
  const stateOf = (userId: string) =>
    read(`userChatState/community/${communityId}/${userId}/${threadId}`)
  expect(stateOf(picked)).toMatchObject({unreadCount: 1})
  expect(stateOf(leader)).toMatchObject({unreadCount: 0})
  for (const _ of ['deleted', 'asked again']) {
    await call(leader, 'api-remove', {pollId: 'p1', type: 'poll'})
    expect(stateOf(picked)).toMatchObject({unreadCount: 0})
  }
  expect(read(`polls/byChat/${threadId}/p1`)).not.toHaveProperty('question')
  await createPoll('p2', {communityId, threadId: 'sample-shoes'})
  const createdAt = read<number>('polls/byChat/sample-shoes/p2/createdAt')
  expect(read(`threadStateShared/${communityId}/sample-shoes/lastUserMessageTimestamp`)).toBe(
    createdAt,
  )
})

it('rejects a poll with numbers as the ids of its options', async () => {
  const poll = {
    options: {1: {text: 'Yes'}, 2: {text: 'No'}},
    question: 'Walk?',
    threadId: 'sample-shoes',
  }
  const refusal = {code: 'invalid-argument'}
  await expect(
    call(leader, 'api-create', {poll, pollId: 'p1', type: 'poll'}),
  ).rejects.toMatchObject(refusal)
})

it('updates a poll that is sent again, until somebody has voted', async () => {
  const threadId = await startPrivateTopic()
  const createPoll = (question: string, creator: string = leader) =>
    call(creator, 'api-create', {
      poll: {
        chatId: threadId,
        options: {a: {order: 1, text: 'Yes'}, b: {order: 2, text: 'No'}},
        question,
      },
      pollId: 'asked',
      type: 'poll',
    })
  await createPoll('Walk?')
  await expect(createPoll('Swim?', picked)).rejects.toMatchObject({code: 'already-exists'})
  await createPoll('Run?')
  await call(picked, 'api-update', {optionId: 'a', pollId: 'asked', type: 'pollVote', vote: true})
  await expect(createPoll('Sleep?')).rejects.toMatchObject({code: 'already-exists'})
  expect(read(`polls/byChat/${threadId}/asked/question`)).toBe('Run?')
})

it('removes a deleted message from the unread count of users who hadn’t read it', async () => {
  const threadId = await startPrivateTopic()
  const stateOf = (userId: string) => `userChatState/community/${communityId}/${userId}/${threadId}`
  const unread = (userId: string) => read(`${stateOf(userId)}/unreadCount`)
  for (const messageId of ['m1', 'm2']) {
    const message = {content: 'Hello', ownerId: leader}
    await call(leader, 'chat-sendNewMessage', {message, messageId, threadId})
    if (messageId === 'm1') {
      const readState = {lastReadTimestamp: Date.now(), unreadCount: 0}
      for (const [field, value] of Object.entries(readState)) {
        world.database.write({[`${stateOf(holder)}/${field}`]: value})
      }
      await new Promise(resolve => setTimeout(resolve, 2))
    }
  }
  expect([unread(holder), unread(picked)]).toEqual([1, 2])
  const deletion = {messageId: 'm1', ownerId: leader}
  world.database.write({[`deletions/privateChatScoped/${threadId}/d1`]: deletion})
  expect([unread(holder), unread(picked)]).toEqual([1, 1])
})

it.each([
  ['short', 'My key is 1234', false],
  ['long', 'My key is 1234. '.repeat(20), false],
  ['long, in a notification of an earlier version', 'My key is 1234. '.repeat(20), true],
])('deletes the notification about a deleted message (%s)', async (...row) => {
  const [, content, isOld] = row
  const threadId = 'sample-captains-table'
  const mentions = {[member]: {fullName: 'Ken'}}
  const notificationPath = `inbox/notifications/${member}/thread_${threadId}`
  for (const messageId of ['m1', 'm2']) {
    const message = {content: content + messageId.repeat(200), mentions, ownerId: leader}
    await call(leader, 'chat-sendNewMessage', {message, messageId, threadId})
  }
  const remove = (messageId: string) =>
    world.database.write({
      [`deletions/privateChatScoped/${threadId}/${messageId}`]: {messageId, ownerId: leader},
    })
  if (isOld) world.database.write({[`${notificationPath}/messageId`]: null})
  else remove('m1')
  expect(read(notificationPath)).toMatchObject({body: expect.stringContaining('1234')})
  remove('m2')
  expect(read(notificationPath)).toBeNull()
})

it('deletes what an earlier version kept of deleted messages and polls', () => {
  const item = {body: 'My key is 1234', type: 'Chat_NewMessage'}
  const inbox = `inbox/notifications/${member}`
  const threadId = 'sample-captains-table'
  const poll = {createdBy: leader, deleted: true, options: {a: {text: 'A'}}, question: 'Who?'}
  world.database.write({
    [`chatMessages/${threadId}/m1`]: {deleted: true, ownerId: leader},
    [`chatMessages/sample-weekly/m1`]: {content: item.body, ownerId: leader},
    [`polls/byChat/${threadId}/p1`]: poll,
    [inbox]: {'thread_sample-weekly': item, [`thread_${threadId}`]: item},
  })
  runMigrations(world)
  expect(read(inbox)).toEqual({'thread_sample-weekly': item})
  expect(read(`polls/byChat/${threadId}/p1`)).toEqual({createdBy: leader, deleted: true})
})

it('stores each user’s reaction with an emoji once, and rejects other text', async () => {
  const threadId = 'sample-shoes'
  await call(leader, 'chat-sendNewMessage', {
    message: {content: 'Hello', ownerId: leader},
    messageId: 'm1',
    threadId,
  })
  const react = (id: string, symbol: string) =>
    call(member, 'api-create', {
      aggregatorId: threadId,
      createdAt: Date.now() + 1e9,
      entityId: 'm1',
      entityType: 'message',
      id,
      symbol,
      type: 'reaction',
    })
  for (const [id, symbol] of Object.entries({a: '👍', b: '👍', c: '👨‍👩‍👧', d: '1️⃣', e: '🇯🇵'})) {
    await react(id, symbol)
  }
  await expect(react('f', 'go away')).rejects.toMatchObject({code: 'invalid-argument'})
  const ownReactions = Object.entries(
    read<Record<string, {createdAt: number; entityId: string}>>(`reactions/${threadId}`) ?? {},
  ).filter(([, {entityId}]) => entityId === 'm1')
  expect(ownReactions.map(([id]) => id)).toEqual(['b', 'c', 'd', 'e'])
  expect(ownReactions.every(([, {createdAt}]) => createdAt <= Date.now())).toBe(true)
})

it('limits the emoji with which one user reacts to a message', async () => {
  const message = {content: 'Hello', ownerId: leader}
  await call(leader, 'chat-sendNewMessage', {message, messageId: 'm1', threadId: 'sample-shoes'})
  const target = {aggregatorId: 'sample-shoes', entityId: 'm1', entityType: 'message'}
  const react = (symbol: string) =>
    call(member, 'api-create', {...target, id: symbol, symbol, type: 'reaction'})
  const faces = Array.from({length: 60}, (_, index) => String.fromCodePoint(0x1f600 + index))
  const results = await Promise.allSettled(faces.map(react))
  expect(results.filter(({status}) => status === 'fulfilled')).toHaveLength(50)
  await react(faces[0]!)
})

it('removes reactions that an older version stored as a number', async () => {
  const threadId = 'sample-shoes'
  const ownReaction = {messageId: 'm1', userId: member}
  world.database.write({
    [`reactions/${threadId}/a`]: {...ownReaction, createdAt: 1, reactionType: 1},
    [`reactions/${threadId}/b`]: {...ownReaction, createdAt: 2, reactionType: 9},
  })
  const removeReaction = async (symbol: string) => {
    const reaction = {aggregatorId: threadId, entityId: 'm1', entityType: 'message', symbol}
    await call(member, 'api-remove', {...reaction, type: 'my-reactions'})
    return ['a', 'b'].filter(id => read(`reactions/${threadId}/${id}`) !== null)
  }
  // Only the newest of these reactions is displayed: the thumbs up.
  expect(await removeReaction('❤️')).toEqual(['a', 'b'])
  expect(await removeReaction('👍')).toEqual([])
})

it.each([
  ['a photo', 1200, 800, 1200],
  ['an extremely tall picture', 1e15, 1, 0],
  ['an extremely wide picture', 1, 1e15, 0],
  ['a picture with negative dimensions', -800, -1200, 0],
])(
  'stores the size of %s only if screens can display it',
  async (_, height, width, storedHeight) => {
    const medium = {dimensionsHeight: height, dimensionsWidth: width, url: 'https://a'}
    const message = {imageHeight: height, imageWidth: width, media: {a: medium}, ownerId: leader}
    const place = {messageId: 'm1', threadId: 'sample-saturdays'}
    await call(leader, 'threads-sendNewMessage', {...place, message})
    const stored = read(`messages/${communityId}/sample-saturdays/m1`)
    expect(stored).toMatchObject({
      imageHeight: storedHeight,
      media: {a: {dimensionsHeight: storedHeight}},
    })
  },
)

it('rejects reactions to missing messages, and those of a blocked user', async () => {
  const start = {userIds: [newcomer]}
  const {threadId} = await call<{threadId: string}>(leader, 'chat-createNewChat', start)
  const message = {content: 'Hello', ownerId: newcomer}
  await call(newcomer, 'chat-sendNewMessage', {message, messageId: 'm1', threadId})
  const react = (id: string, entityId: string) => {
    const reaction = {aggregatorId: threadId, entityId, entityType: 'message', id, symbol: '👍'}
    return call(newcomer, 'api-create', {...reaction, type: 'reaction'})
  }
  await react('r1', 'm1')
  await expect(react('r2', 'm2')).rejects.toMatchObject({code: 'not-found'})
  await call(leader, 'api-create', {type: 'userBlock', userId: newcomer})
  await expect(react('r3', 'm1')).rejects.toMatchObject({code: 'permission-denied'})
})

it.each([
  ['its owner can', 'sample-shoes', 'sample-neighbour-06'],
  ['a leader can', 'sample-shoes', leader],
  ['another member can not', 'sample-shoes', member],
  ['the moderator of a private one can', 'sample-captains-table', leader],
  ['its other participants can not', 'sample-captains-table', holder],
])('checks who can delete a topic: %s', async (who, threadId, userId) => {
  const canDelete = !who.endsWith('not')
  await call(userId, 'api-remove', {communityId, threadId, type: 'topic'}).catch(() => undefined)
  expect(read(`threads/${threadId}`) === null).toBe(canDelete)
})

describe('editing a group’s topic', () => {
  const path = ['communities', communityId, 'communityThreads', 'sample-shoes']
  const mayEdit = (userId: string, field: string, value: unknown) =>
    isAllowed(world, 'write', [...path, field], personOf(userId), value)

  it('is shown as an update between its messages', () => {
    world.database.write({
      [`${path.join('/')}/lastUpdateUserId`]: leader,
      [`${path.join('/')}/name`]: 'Shoes',
    })
    const updates = read<object>(`threadUpdates/${communityId}/sample-shoes`) ?? {}
    expect(Object.values(updates).at(-1)).toMatchObject({
      updateTriggerUserId: leader,
      updateType: 'title_updated',
    })
  })

  it('requires a name, and doesn’t recreate a deleted topic', async () => {
    expect(mayEdit(leader, 'name', 'Shoes')).toBe(true)
    expect(mayEdit(leader, 'name', ' ')).toBe(false)
    expect(mayEdit(leader, 'lastUpdateUserId', member)).toBe(false)
    await call(leader, 'api-remove', {communityId, threadId: 'sample-shoes', type: 'topic'})
    expect(mayEdit(leader, 'name', 'Shoes')).toBe(false)
  })
})

it('lets permitted roles create topics, and their owners edit them', async () => {
  const permissions = {communityId, topicsCreateRoleIds: [captains], type: 'rolePermissions'}
  await call(leader, 'api-update', permissions)
  for (const name of ['threads-createTopic', 'chat-createCommunityChat']) {
    const start = (userId: string) => call(userId, name, {communityId, title: 'Relay'})
    await expect(start(newcomer)).rejects.toMatchObject({code: 'permission-denied'})
    await expect(start(holder)).resolves.toHaveProperty('threadId')
  }
  const own = {communityId, title: 'Own'}
  const {threadId} = await call<{threadId: string}>(holder, 'threads-createTopic', own)
  const mayRename = (id: string, userId: string) =>
    isAllowed(
      world,
      'write',
      ['communities', communityId, 'communityThreads', id, 'name'],
      personOf(userId),
      'Renamed',
    )
  expect(mayRename(threadId, holder)).toBe(true)
  expect(mayRename(threadId, leader)).toBe(true)
  expect(mayRename('sample-saturdays', holder)).toBe(false)
})

it('links to an event’s chat in a group that the guest belongs to', async () => {
  const linkOf = (userId: string) => read(`inbox/notifications/${userId}/thread_e1/deepLink`)
  const announce = (messageId: string) =>
    call(leader, 'chat-sendNewMessage', {
      message: {content: 'See you', flags: {announce: true}, ownerId: leader},
      messageId,
      threadId: 'e1',
    })
  const guests = {
    [leader]: {going: 'yes', hosting: true},
    [newcomer]: {going: 'yes'},
    [samplePeople.supporter.userId]: {going: 'yes'},
  }
  const event = {hostUserIds: {[leader]: true}, name: 'Picnic', ownerId: leader, timestamp: 1}
  world.database.write({'eventAttendance/v2/e1': guests, 'events/v2/e1': event})
  await announce('m1')
  expect(linkOf(newcomer)).toBe('/event/e1/chat')
  const collaborators = {'sample-choir': {status: 'accepted'}}
  world.database.write({'events/v2/e1': {...event, collaborators, communityId}})
  await announce('m2')
  expect(linkOf(newcomer)).toBe(`/events/${communityId}/e1/chat`)
  expect(linkOf(samplePeople.supporter.userId)).toBe('/events/sample-choir/e1/chat')
})

it('notifies mentioned users only if they can read the topic', async () => {
  world.database.write({'threads/open': {chatType: 'communityThread', communityId, name: 'Shoes'}})
  const mentions = {[newcomer]: {fullName: 'New'}, [samplePeople.visitor.userId]: {fullName: 'Out'}}
  const sendTo = (threadId: string) =>
    call(leader, 'chat-sendNewMessage', {
      message: {content: 'Hi', mentions, ownerId: leader},
      messageId: `to-${threadId}`,
      threadId,
    })
  const isNotified = (userId: string, threadId: string) =>
    read(`inbox/notifications/${userId}/thread_${threadId}`) !== null
  const closed = await startPrivateTopic()
  await Promise.all([sendTo('open'), sendTo(closed)])
  expect(isNotified(newcomer, 'open')).toBe(true)
  expect(isNotified(newcomer, closed)).toBe(false)
  expect(isNotified(samplePeople.visitor.userId, 'open')).toBe(false)
})

it('notifies users once when they are added to a conversation', async () => {
  world.database.write({[`userDevices/${picked}/phone/notificationToken`]: 'picked'})
  const pushTypes: string[] = []
  world.sendPush = (token, {data}) => {
    if (token === 'picked') pushTypes.push(JSON.parse(data.notification!).data.notificationType)
    return 'sent'
  }
  const topic = {communityId, title: 'Relay', userIds: [picked]}
  await startPrivateTopic()
  await call(leader, 'threads-createTopic', topic)
  await call(leader, 'threads-createTopic', {...topic, message: 'Who comes?'})
  expect(pushTypes.splice(0)).toEqual([
    'Chat_AddedToCommunityChat',
    'Chat_AddedToCommunityChat',
    'Chat_NewMessage',
  ])
  const {threadId} = await call<{threadId: string}>(leader, 'chat-createNewChat', {
    userIds: [member, newcomer],
  })
  await call(leader, 'chat-updateChat', {addedUserIds: [picked], threadId})
  await call(leader, 'chat-updateChat', {addedUserIds: [picked], threadId})
  expect(pushTypes).toEqual(['Chat_AddedToPrivateChat'])
})

it('combines several new members of a private topic in one notification', async () => {
  const threadId = await startPrivateTopic({userIds: [picked, member]})
  for (const userId of [leader, picked, newcomer]) {
    const state = `userChatState/community/${communityId}/${userId}/${threadId}`
    world.database.write({[`${state}/notificationSettings/newMembers/enabled`]: true})
    world.database.write({[`userDevices/${userId}/phone/notificationToken`]: userId})
  }
  const pushes: string[] = []
  world.sendPush = (token, {data}) => {
    const {body, data: content} = JSON.parse(data.notification!)
    if (content.notificationType === 'Chat_MemberJoinedTopic') pushes.push(`${token}: ${body}`)
    return 'sent'
  }
  const others = ['sample-neighbour-05', 'sample-neighbour-06']
  await call(leader, 'chat-updateChat', {addedUserIds: [newcomer, ...others], threadId})
  expect(pushes.splice(0)).toEqual([expect.stringMatching(`^${picked}: .+ and 2 others joined.$`)])
  await setHolders([holder, 'sample-neighbour-07'])
  expect(pushes).toHaveLength(3)
})

describe('push notification of a message', () => {
  const threadId = 'sample-saturdays'
  const send = async (message: object, place = threadId) => {
    const pushes: string[] = []
    world.database.write({[`userDevices/${member}/phone/notificationToken`]: 'member'})
    world.sendPush = (token, {data}) => {
      if (token === 'member') pushes.push(JSON.parse(data.notification!).channelId)
      return 'sent'
    }
    const payload = {message: {content: 'Hi', ownerId: leader, ...message}, messageId: 'm1'}
    await call(leader, 'chat-sendNewMessage', {...payload, threadId: place})
    return pushes
  }
  const turnOff = (path: string) => world.database.write({[`${path}/enabled`]: false})
  const settings = `userSettings/${member}/notificationSettings`

  it.each([
    ['as a mention', [], ['chatsMentions']],
    ['as a normal message if mentions are off', ['chatsMentions'], ['chatsNewCommunityMessage']],
    ['never if both are off', ['chatsMentions', 'chatsNewCommunityMessage'], []],
  ])('with a mention is sent %s', async (_, off, channels) => {
    const topicState = `threadState/${member}/${communityId}/${threadId}`
    world.database.write({[topicState]: {currentState: 'subscribed'}})
    for (const channel of off) turnOff(`${settings}/${channel}`)
    expect(await send({mentions: {[member]: {fullName: 'Ken'}}})).toEqual(channels)
  })

  it('in the announcement topic is also sent to hidden members', async () => {
    const place = read<string>(`communities/${communityId}/announcementThreadId`)!
    setMembersVisible(world.database, communityId, {[member]: false})
    expect(await send({}, place)).toEqual(['chatsNewCommunityMessage'])
  })
})

it.each([
  ['a topic', 'sample-saturdays'],
  ['the chat of an event', 'e1'],
  ['the chat of a benefit', 'b1'],
])('doesn’t notify users of mentions after they have left %s', async (_, threadId) => {
  const isTopic = threadId === 'sample-saturdays'
  const topicState = `threadState/${member}/${communityId}/${threadId}/currentState`
  const memberPath = `chatMembers/${threadId}/members/${member}/joinTimestamp`
  const join = () =>
    world.database.write(isTopic ? {[topicState]: 'subscribed'} : {[memberPath]: 1})
  const isNotified = async (messageId: string) => {
    const mentions = {[member]: {fullName: 'Ken'}}
    const message = {content: 'Hi', mentions, ownerId: leader}
    await call(leader, 'chat-sendNewMessage', {message, messageId, threadId})
    return read(`inbox/notifications/${member}/thread_${threadId}`) !== null
  }
  world.database.write({
    'eventAttendance/v2/e1': {[leader]: {going: 'yes'}, [member]: {going: 'yes'}},
    'events/v2/e1': {communityId, name: 'Relay', ownerId: leader, timestamp: Date.now() + 1e9},
    'threads/b1': {chatType: 'chatBenefit', communityId, name: 'Tea'},
    [`chatMembers/b1/members/${leader}/joinTimestamp`]: 1,
  })
  join()
  if (isTopic) world.database.write({[topicState]: 'archived'})
  else await call(member, 'api-remove', {threadId, type: 'chatMember', userId: member})
  expect(await isNotified('m1')).toBe(false)
  join()
  expect(await isNotified('m2')).toBe(true)
})

it('lets only moderators remove others from a private topic', async () => {
  const removal = {threadId: await startPrivateTopic(), type: 'chatMember', userId: holder}
  await expect(call(picked, 'api-remove', removal)).rejects.toThrow('moderators')
})

describe('leaving', () => {
  it('a topic posts no update', async () => {
    const threadId = await startPrivateTopic()
    const updates = () => Object.values(read<object>(`chatUpdates/${threadId}`) ?? {}).length
    const before = updates()
    await call(picked, 'api-remove', {threadId, type: 'chatMember', userId: picked})
    expect(updates()).toBe(before)
    await call(leader, 'api-remove', {threadId, type: 'chatMember', userId: holder})
    expect(updates()).toBe(before + 1)
  })

  it('an event’s chat lasts until the user joins it or registers again', async () => {
    const event = {communityId, name: 'Relay', ownerId: leader, timestamp: Date.now() + 1e9}
    const answer = (fields: object) =>
      world.database.write({[`eventAttendance/v2/e1/${picked}`]: fields})
    world.database.write({'events/v2/e1': event})
    answer({going: 'yes'})
    expect(listParticipants('e1')).toContain(picked)
    await call(picked, 'api-remove', {threadId: 'e1', type: 'chatMember', userId: picked})
    answer({going: 'yes', numGuests: 1})
    expect(listParticipants('e1')).not.toContain(picked)
    answer({going: 'no'})
    answer({going: 'yes'})
    expect(listParticipants('e1')).toContain(picked)
  })

  it('a direct chat lasts until the next message, and keeps the chat muted', async () => {
    const {threadId} = await call<{threadId: string}>(leader, 'chat-createNewChat', {
      userIds: [newcomer],
    })
    const notificationSettings = {newMessages: {enabled: false}}
    const state = `userChatState/direct/${newcomer}/${threadId}`
    world.database.write({[`${state}/notificationSettings`]: notificationSettings})
    await call(newcomer, 'api-remove', {threadId, type: 'chatMember', userId: newcomer})
    const write = (messageId: string) =>
      call(leader, 'chat-sendNewMessage', {
        message: {content: 'Still there?', ownerId: leader},
        messageId,
        threadId,
      })
    await write('m1')
    expect(listParticipants(threadId)).toEqual([leader, newcomer].toSorted())
    expect(read(state)).toMatchObject({notificationSettings, unreadCount: 1})
    await call(newcomer, 'api-remove', {threadId, type: 'chatMember', userId: newcomer})
    world.database.write({[`userBlocks/${newcomer}/${leader}`]: true})
    await expect(write('m2')).rejects.toThrow('Only for participants')
    expect(listParticipants(threadId)).toEqual([leader])
  })
})

it.each([
  ['one person', [member], 'Maya Lindqvist: Hi!'],
  ['several people', [member, newcomer], 'Maya Lindqvist, group chat: Hi!'],
])('a notification about a message tells whether it was sent to %s', async (_, userIds, text) => {
  const {threadId} = await call<{threadId: string}>(leader, 'chat-createNewChat', {userIds})
  const print = jest.spyOn(world, 'print')
  const message = {content: 'Hi!', ownerId: leader}
  await call(leader, 'chat-sendNewMessage', {message, messageId: 'm1', threadId})
  expect(print).toHaveBeenCalledWith(expect.stringContaining(text))
})
