import {DAY} from '../durations.ts'
import {createGroup} from '../records/createGroup.ts'
import {joinGroup, leaveGroup, setLeader, setMembersVisible} from '../records/groupMembers.ts'
import {readRoles} from '../records/membership.ts'
import {readSettings} from '../records/people.ts'
import type {World} from '../World.ts'
import {groupPicturePaths} from './pictures/sampleImages.ts'
import type {Motif} from './pictures/sampleScenes.ts'
import {neighbour, neighbours, samplePeople} from './samplePeople.ts'

/** Answers to the questions of the runners' group. */
const memberAnswers: [userId: string, route: string, breakfast?: string][] = [
  [samplePeople.leader.userId, 'The lighthouse loop'],
  [neighbour(1), '-', '-'],
  [neighbour(4), '海沿いの道', 'おにぎり🍙'],
  [neighbour(8), 'なし', '特になし'],
  [neighbour(12), 'Any with a view → https://example.com/map#15/40.70/-74.01', 'Pierogi!!!'],
  [neighbour(19), 'n/a', 'Whatever Café Marisol has left'],
]

/** The phone number and emergency contact that the garden asks for, as members type them. */
const gardeners: [userId: string, phoneNumber: string, contact: string[]][] = [
  [neighbour(5), '(646) 555-0105', ['Maman', '06 39 98 01 05', 'mère']],
  [neighbour(7), '+353 20 910 0107', ['Aoife O’Brien', '+353 (0)20 910 0170', 'Sister']],
  [neighbour(11), '０９０－０００１－２３１１', ['藤原 恵', '03-0000-2311', '妻']],
  [neighbour(12), '646.555.0112', ['-', '-', '-']],
]

export function addSampleGroups(world: World) {
  const {database, storageOrigin: imageOrigin} = world
  const now = Date.now()
  const people = neighbours(1, 40)
  const {leader, member} = samplePeople
  const pictures = (motif: Motif) => {
    const {heroImageUrl, iconUrl} = groupPicturePaths(motif)
    return {heroImageUrl: imageOrigin + heroImageUrl, iconUrl: imageOrigin + iconUrl}
  }
  const fill = (groupId: string, userIds: string[], daysAgo: number) => {
    for (const [index, userId] of userIds.entries()) {
      const age = daysAgo * (1 - index / userIds.length) ** 2 + 0.1
      joinGroup(database, groupId, userId, {
        skipsOnboarding: true,
        joinedAt: Math.round(now - age * DAY),
      })
    }
  }

  const runners = createGroup(database, {
    createdAt: now - 390 * DAY,
    groupId: 'sample-runners',
    name: 'Harbour Morning Runners',
    ownerId: leader.userId,
    profile: {
      ...pictures('harbour'),
      description:
        'We meet at the old ferry pier, run along the water and are back before the first meeting of the day.\n\n🏃 twice a week, 6:30\n👟 three paces, nobody runs alone\n☕️ always coffee afterwards\n\nRoutes and FAQ👉https://example.com/harbour-runners?page=faq&lang=en#routes',
      hasGroupSearch: true,
      locationName: 'Old Ferry Pier',
      requirements:
        '- Be kind\n- Be visible in the dark\n- Tell us if you turn back early: (202) 555-0101',
      timezone: 'America/New_York',
      vanityUrl: 'harbour-runners',
    },
    settings: {linkWebsite: 'https://example.com/harbour-runners'},
  })
  fill(runners, [member.userId, ...people], 380)
  setLeader(database, runners, neighbour(21))
  const away = people.slice(7, 10).map(userId => [userId, false] as const)
  setMembersVisible(database, runners, Object.fromEntries(away))
  database.write({
    'vanityUrls/harbour-runners': runners,
    [`memberFieldResponses/${runners}`]: Object.fromEntries(
      memberAnswers.map(([userId, route, breakfast]) => [
        userId,
        {
          '-K1-route': {valueString: route},
          '-K2-breakfast': breakfast === undefined ? null : {valueString: breakfast},
        },
      ]),
    ),
    [`memberFieldSpecs/${runners}`]: {
      // These ids sort before those that the app creates.
      '-K2-breakfast': {
        prompt: 'What do you eat after a run?',
        timestampCreation: now - 300 * DAY,
        timestampLastModified: now - 300 * DAY,
      },
      '-K1-route': {
        prompt: 'Your favourite route?',
        timestampCreation: now - 301 * DAY,
        timestampLastModified: now - 301 * DAY,
      },
    },
    [`welcomeMessages/${runners}`]: {
      enabled: true,
      greeterUserId: leader.userId,
      message:
        'Good to have you with us! 🎉\n\nCome to the pier at 6:30 and look for the yellow flag (dates are under Events). Before your first run, please read https://example.com/harbour-runners/first-run.',
    },
  })

  const captains = {
    communityId: runners,
    createdAt: now - 200 * DAY,
    description: 'They plan the routes and set the pace.',
    icon: 'flag',
    id: 'sample-captains',
    name: 'Route captains',
    order: 1,
    permissions: {eventsCreate: true},
    roleType: 'custom',
    updatedAt: now - 200 * DAY,
  }
  database.write({
    [`communityRoleMembers/${runners}/${captains.id}`]: {
      [member.userId]: true,
      [neighbour(11)]: true,
      [neighbour(16)]: true,
    },
    [`communityRoles/${runners}/${captains.id}`]: captains,
  })

  const garden = createGroup(database, {
    createdAt: now - 250 * DAY,
    groupId: 'sample-garden',
    name: 'Mill Lane Community Garden',
    ownerId: leader.userId,
    profile: {
      ...pictures('garden'),
      description:
        'Forty beds, one greenhouse and a compost heap we are unreasonably proud of. Beds are few, so an admin writes back to everyone who asks to join.\n\nA bed is $120/year (half a bed: $65). Questions: garden+beds@mill-lane.example',
      locationName: 'Mill Lane 14',
      newMemberSettings: {emergencyContact: true, phoneNumber: true},
      requirements: 'Two hours of shared work a month.',
    },
    settings: {newMemberApprovalPolicy: 'manual'},
  })
  fill(garden, people.slice(4, 16), 240)
  for (const [userId, phoneNumber, contact] of [
    [leader.userId, leader.phoneNumber, ['Anders Lindqvist', '+12025550199', 'Brother']] as const,
    ...gardeners,
  ]) {
    const [emergencyContactName, emergencyContactPhoneNumber, emergencyContactRelationship] =
      contact
    database.write({
      [`communityMemberPrivateInfo/${garden}/${userId}`]: {
        email: readSettings(database, userId).email,
        emergencyContactName,
        emergencyContactPhoneNumber,
        emergencyContactRelationship,
        phoneNumber,
      },
    })
  }
  // Restricts inviting to the roles of the group, because invited people join without approval.
  for (const {id} of readRoles(database, garden)) {
    database.write({[`communityRoles/${garden}/${id}/permissions/invitesCreate`]: true})
  }
  const requests = [neighbour(20), neighbour(32)].flatMap((userId, index) => [
    [
      `communityProspects/${garden}/${userId}`,
      {
        creationTimestamp: now - (index + 1) * DAY,
        prospectiveUserId: userId,
        status: 'pending',
      },
    ],
    [`userSettings/${userId}/prospectiveCommunities/${garden}`, true],
  ])
  database.write(Object.fromEntries(requests))

  const exchange = createGroup(database, {
    createdAt: now - 120 * DAY,
    groupId: 'sample-exchange',
    name: '日曜ことば交換会',
    ownerId: neighbour(16),
    profile: {
      ...pictures('exchange'),
      description:
        '日本語と英語を半分ずつ話す、日曜日の午後の集まりです。初めての方も、話すのが苦手な方も歓迎します。\n\n・日時：毎週日曜 14:00〜16:00\n・参加費：500円（学生無料）\n・持ち物：なし\n\nHalf the afternoon in Japanese, half in English. 詳しくは→https://example.jp/ことば交換/初めての方へ#参加方法',
      locationName: '中央図書館 2階',
      timezone: 'Asia/Tokyo',
    },
  })
  fill(exchange, [member.userId, ...people.slice(22, 34)], 110)

  const pottery = createGroup(database, {
    createdAt: now - 60 * DAY,
    groupId: 'sample-pottery',
    name: 'Thursday Pottery Wheel',
    ownerId: neighbour(13),
    profile: {
      ...pictures('pottery'),
      description: 'Eight wheels, eight people, every Thursday evening.',
      isGroupFull: true,
      locationName: 'Kiln Street Studio',
    },
  })
  fill(pottery, people.slice(33, 40), 50)
  leaveGroup(database, pottery, neighbour(36))
}
