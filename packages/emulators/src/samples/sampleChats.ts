import {postAlbumUpdate} from '../chat/eventUpdates.ts'
import {storeLinkPreview} from '../chat/linkPreviews.ts'
import {openChat, openDirectChat, openTopic} from '../chat/openChat.ts'
import {storeMessage} from '../chat/storeMessage.ts'
import {findThread} from '../chat/threads.ts'
import type {Message} from '../chat/threads.ts'
import {samplePageAddress} from '../content/webPages.ts'
import type {Database} from '../database/Database.ts'
import {DAY, HOUR, MINUTE} from '../durations.ts'
import {createGroup} from '../records/createGroup.ts'
import type {World} from '../World.ts'
import {openSupportChat, supportHelperId} from './openSupportChat.ts'
import {groupPicturePaths} from './pictures/sampleImages.ts'
import {neighbour, neighbours, samplePeople} from './samplePeople.ts'

type Line = readonly [ownerId: string, content: string, fields?: Partial<Message>]

/** Adds messages seven minutes apart; the last one was sent `ago` ms ago. */
function addMessages(database: Database, threadId: string, lines: readonly Line[], ago: number) {
  const thread = findThread(database, threadId)
  if (!thread) return
  for (const [index, [ownerId, content, fields]] of lines.entries()) {
    const createdAt = Date.now() - ago - (lines.length - 1 - index) * 7 * MINUTE
    const message = {content, ownerId, ...fields}
    storeMessage(database, threadId, thread, `${threadId}-${index + 1}`, message, {createdAt})
  }
}

const createReactions = (
  threadId: string,
  line: number,
  symbol: string,
  userIds: readonly string[],
) =>
  userIds.map((userId, index) => [
    `reactions/${threadId}/${threadId}-${line}-${symbol.codePointAt(0)}-${index}`,
    {
      createdAt: Date.now() - DAY + index,
      entityId: `${threadId}-${line}`,
      entityType: 'message',
      symbol,
      userId,
    },
  ])

const routes = [
  ['the lighthouse loop', 'headwind on the way out'],
  ['the canal path', 'the lock bridge is closed until nine'],
  ['the hill and the old orchard', 'bring shoes that like mud'],
  ['the long pier and back', 'flat, and fast for those who want'],
  ['the park in the dark', 'headlamps, please'],
] as const

/** 250 messages, for testing pagination. */
const planSaturdays = (leader: string, member: string): Line[] =>
  Array.from({length: 25}, (_, week) => {
    const [route, remark] = routes[week % routes.length] ?? routes[0]
    const [pacer, guest] = [neighbour(1 + (week % 12)), neighbour(13 + (week % 9))]
    const kilometres = 8 + (week % 5)
    const plan: Line[] = [
      [leader, `Week ${week + 1}: ${route}, ${kilometres} kilometres. Note: ${remark}.`],
      [pacer, 'I take the six-minute group.'],
      [guest, 'Is there a shorter way for those with a cold?'],
      [leader, `Turn back at kilometre ${Math.floor(kilometres / 2)}, nobody will tell.`],
      [member, week % 2 ? '今週も参加します。' : 'I’m in. Coffee afterwards?'],
      [pacer, 'Coffee afterwards is the plan. The run is how we get there.'],
      [neighbour(21), 'Rain from ten, so let us not chat too long at the start.'],
      [neighbour(16), '傘より帽子がおすすめです。'],
      [guest, 'Done! My watch says we did a little more than promised.'],
      [leader, 'It always does. See you on Tuesday.'],
    ]
    return plan
  }).flat()

function addTopics(world: World) {
  const {database, storageOrigin} = world
  const [leader, member] = [samplePeople.leader.userId, samplePeople.member.userId]
  const now = Date.now()
  const groupId = 'sample-runners'
  const topic = (
    threadId: string,
    name: string,
    fields: {notes?: string; ownerId?: string; threadSubType?: string; userIds?: string[]} = {},
  ) =>
    openTopic(database, groupId, {
      createdAt: now - 300 * DAY,
      name,
      ownerId: leader,
      threadId,
      userIds: [member, ...neighbours(1, 20)],
      ...fields,
    })

  topic('sample-saturdays', 'Saturday routes', {
    notes: 'Where we run this week, how far, and who sets the pace.',
  })
  addMessages(database, 'sample-saturdays', planSaturdays(leader, member), 50 * MINUTE)

  topic('sample-general', 'General', {threadSubType: 'general'})
  addMessages(
    database,
    'sample-general',
    [
      [
        neighbour(2),
        'Somebody left a blue glove at the pier. It looks lonely 🧤 https://photos.example/s/8fK2?size=large&tag=lost#1',
      ],
      [neighbour(7), 'That is mine! I will bring it a friend on Tuesday.'],
      [
        leader,
        `@Kenji Morita could you bring the big flag? The map is at ${samplePageAddress(world, 'harbour-runners')}`,
        {mentions: {[member]: {fullName: 'Kenji Morita'}}},
      ],
      [
        member,
        'もちろん！大きい旗を持っていきます🚩集合場所はここ→https://example.jp/地図/旧桟橋?出口=南',
        {replyToMessageId: 'sample-general-3'},
      ],
      [neighbour(9), '🎉🎉'],
      [
        neighbour(4),
        '',
        {
          media: {
            'sample-sunrise': {
              contentType: 'image/svg+xml',
              dimensionsHeight: 800,
              dimensionsWidth: 800,
              order: 1,
              url: storageOrigin + groupPicturePaths('harbour').heroImageUrl,
            },
          },
        },
      ],
    ],
    20 * MINUTE,
  )
  database.write(
    Object.fromEntries([
      ...createReactions('sample-general', 2, '😆', [leader, neighbour(2), neighbour(5)]),
      ...createReactions('sample-general', 2, '❤️', [neighbour(11)]),
      ...createReactions('sample-general', 4, '👍', [leader]),
    ]),
  )

  const asksForFlag = database.read<Message>(`messages/${groupId}/sample-general/sample-general-3`)
  storeLinkPreview(world, 'sample-general', 'sample-general-3', asksForFlag ?? {})
  database.write({
    'pollThreads/sample-cake': 'sample-general',
    'pollVotes/sample-cake': {
      lemon: {[neighbour(2)]: now - 3 * HOUR, [neighbour(5)]: now - 2 * HOUR},
      plum: {[neighbour(9)]: now - HOUR},
    },
    'polls/byChat/sample-general/sample-cake': {
      communityId: groupId,
      createdAt: now - 30 * MINUTE,
      createdBy: neighbour(2),
      options: {
        lemon: {order: 1, text: 'Lemon', votes: 2},
        none: {order: 3, text: 'No cake, more running', votes: 0},
        plum: {order: 2, text: 'Plum', votes: 1},
      },
      question: 'Which cake after the relay?',
      threadId: 'sample-general',
    },
  })

  topic('sample-hello', 'Introductions', {threadSubType: 'introductions'})
  addMessages(
    database,
    'sample-hello',
    [
      [neighbour(7), 'New in town, slow on hills, quick at breakfast. Hello!'],
      [leader, 'Welcome, Grace! Breakfast counts double here.'],
      [neighbour(20), 'はじめまして。走るのは高校以来です。I’m Shota, nice to meet you all!'],
    ],
    3 * DAY,
  )
  topic('sample-coffee', 'Coffee afterwards', {threadSubType: 'social'})
  addMessages(
    database,
    'sample-coffee',
    [
      [
        neighbour(14),
        'Café Marisol keeps the long table for us, from 7:45.\n\n• Coffee + roll: $6.50\n• Oat milk: +$0.80 😬\n\nMore than 8 of us? Please call them: 212-555-0190',
      ],
    ],
    9 * DAY,
  )
  topic('sample-shoes', 'Shoes and gear', {ownerId: neighbour(6), userIds: neighbours(1, 9)})
  addMessages(
    database,
    'sample-shoes',
    [
      [
        neighbour(6),
        'Trail shoes, half price until Friday: $64.99 instead of $129.99 (www.example.com/sale?size=9%C2%BD&sort=price_asc)',
      ],
    ],
    6 * DAY,
  )

  const silent = [
    ['sample-relay', 'Relay in autumn', 'We were fourth! Thank you all.'],
    ['sample-shirts', 'Team shirts', 'The shirts are here. They are very yellow.'],
    ['sample-carpool', 'Rides to races', 'Two seats left on Sunday.'],
  ] as const
  for (const [index, [threadId, name, content]] of silent.entries()) {
    topic(threadId, name)
    addMessages(database, threadId, [[neighbour(3 + index), content]], (60 + index) * DAY)
  }

  openChat(
    database,
    {
      chatSubType: 'private',
      chatType: 'chatCommunity',
      communityId: groupId,
      createdAt: now - 100 * DAY,
      name: 'Captains’ table',
      ownerId: leader,
    },
    {
      moderatorIds: [leader],
      roleIds: ['sample-captains'],
      threadId: 'sample-captains-table',
      userIds: [],
    },
  )
  addMessages(
    database,
    'sample-captains-table',
    [
      [leader, 'Who checks the orchard path before Saturday?'],
      [neighbour(11), 'I run there on Thursday and write here.'],
    ],
    5 * HOUR,
  )

  const announcements = database.read<string>(`communities/${groupId}/announcementThreadId`) ?? ''
  addMessages(
    database,
    announcements,
    [
      [
        leader,
        'We meet ten minutes earlier from next week on: 6:20 at the yellow flag.\n\n来週から10分早く、6:20集合です。\n\nCan’t make it? Tell your pacer, or text me: (202) 555-0101.',
      ],
    ],
    2 * DAY,
  )
}

const smallTalk = [
  'Thank you for the lift on Sunday!',
  'Did you find the spare headlamp?',
  'See you at the pier.',
  'またお会いしましょう！',
  'My knee says yes to Saturday.',
  'I have your water bottle.',
]

/** Gives the sample leader about 60 chats, so that the list has more than one page. */
function addPrivateChats({database}: World) {
  const {leader, member, supporter, visitor} = samplePeople
  const partners = neighbours(1, 40)
  for (const [index, otherId] of partners.entries()) {
    const ago = (index + 1) * 2 * DAY
    const createdAt = Date.now() - ago - HOUR
    const threadId = `sample-direct-${index + 1}`
    openDirectChat(database, leader.userId, otherId, {createdAt, threadId})
    const line: Line = [index % 3 ? leader.userId : otherId, smallTalk[index % 6] ?? '']
    addMessages(database, threadId, [line], ago)
  }
  for (let index = 0; index < 18; index += 1) {
    const ago = (index + 1) * 5 * DAY
    const userIds = [leader.userId, partners[index] ?? '', partners[index + 9] ?? '']
    const thread = {chatType: 'chatGroup', createdAt: Date.now() - ago - HOUR}
    const threadId = openChat(database, thread, {threadId: `sample-trio-${index + 1}`, userIds})
    addMessages(
      database,
      threadId,
      [[userIds[1] ?? '', 'Shall the three of us set the tables?']],
      ago,
    )
  }

  const friends = openDirectChat(database, leader.userId, member.userId, {
    createdAt: Date.now() - 90 * DAY,
    threadId: 'sample-direct-member',
  })
  addMessages(
    database,
    friends,
    [
      [member.userId, 'Maya, is the run on even with this wind?'],
      [leader.userId, 'It is. We go along the canal, where the houses keep it off.'],
      [member.userId, 'ありがとう！'],
      [member.userId, 'Then I bring my brother. He is fast and complains a lot.'],
    ],
    30 * MINUTE,
  )
  const trio = openChat(
    database,
    {chatType: 'chatGroup', createdAt: Date.now() - 12 * DAY, name: 'Sunday picnic'},
    {
      threadId: 'sample-picnic',
      userIds: [member.userId, leader.userId, neighbour(5)],
    },
  )
  addMessages(
    database,
    trio,
    [
      [
        neighbour(5),
        'I have the blanket. Who has the cake? Place: https://maps.example/place/Sakurazaka+Park/@40.7,-74.0,17z/data=!3m1!4b1',
      ],
      [leader.userId, 'Cake is with me, lemon this time.'],
    ],
    4 * HOUR,
  )

  for (const {firstName, userId} of [leader, member, supporter, visitor]) {
    const threadId = openSupportChat(database, userId, Date.now() - 30 * DAY - HOUR)
    const greeting = `Hi ${firstName}! Whatever you need help with, write it here.`
    addMessages(database, threadId, [[supportHelperId, greeting, {source: 'supportBot'}]], 30 * DAY)
  }
}

function addEventChats({database}: World) {
  const {leader, member} = samplePeople
  addMessages(
    database,
    'sample-now',
    [
      [leader.userId, 'Gloves are in the red box, bags in the blue one.'],
      [neighbour(4), 'We found a whole chair!'],
      [member.userId, '椅子！？'],
    ],
    10 * MINUTE,
  )
  postAlbumUpdate(database, 'sample-now', neighbour(4))
}

/** The app treats the group with the id "support" as its support team. */
function addSupportTeam({database}: World) {
  const groupId = createGroup(database, {
    createdAt: Date.now() - 500 * DAY,
    groupId: 'support',
    name: 'Zorvi Support Team',
    ownerId: supportHelperId,
    profile: {isPrivate: true},
    settings: {isPrivate: true},
  })
  database.write({[`communities/${groupId}/type`]: 'support'})
}

/** Adds chats of every type, one of them with many messages. */
export function addSampleChats(world: World) {
  addTopics(world)
  addPrivateChats(world)
  addEventChats(world)
  addSupportTeam(world)
}
