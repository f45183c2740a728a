import {DAY} from '../durations.ts'
import {createGroup} from '../records/createGroup.ts'
import {joinGroup, leaveGroup, setLeader, setMembersVisible} from '../records/groupMembers.ts'
import {readRoles} from '../records/membership.ts'
import type {World} from '../World.ts'
import {groupPicturePaths, portraitPath} from './pictures/sampleImages.ts'
import type {Motif} from './pictures/sampleScenes.ts'
import {neighbourNumber} from './sampleContacts.ts'
import {fullNameOf, samplePeople} from './samplePeople.ts'

/** Sample users who fill the groups and can't sign in: first and last name, bio, portrait. */
const neighbours = [
  ['Aiko', 'Tanabe', 'Early runs, late breakfasts.', 'bob black tan'],
  ['Ben', 'Okafor', 'Training for my first half marathon.', 'short black dark'],
  ['Carmen', 'Ibarra', 'I bring the orange slices.', 'long brown olive'],
  ['大輔', '西村', '週末はだいたい走っています。', 'swept black tan'],
  ['Elise', 'Fontaine', '', 'bob blond fair'],
  ['Farid', 'Nazari', 'Trail shoes only.', 'swept black olive'],
  ['Grace', 'Whitlock', 'New in town and happy to be here.', 'long red fair'],
  ['陽菜', '小川', 'ゆっくりペースが好きです。', 'bob black tan'],
  ['Ivan', 'Petrov', '', 'short grey fair'],
  ['Jasmine', 'Bello', 'Ask me about the hill loop.', 'curls black dark'],
  ['健太', '藤原', '犬と一緒に走ります。', 'short black tan'],
  ['Lena', 'Brandt', 'Physiotherapist by day.', 'bun blond fair'],
  ['Marcus', 'Odell', '', 'bald black dark'],
  ['Naomi', 'Feldman', 'Coffee after the run is the point.', 'curls brown fair'],
  ['Oscar', 'Lund', 'Sub-50 someday.', 'swept blond fair'],
  ['美咲', '原田', 'フルマラソンに挑戦中。', 'bun black tan'],
  ['Priya', 'Raman', 'Mother of two, runner of few kilometres.', 'long black brown'],
  ['Quinn', 'Sadler', '', 'short red fair'],
  ['Rosa', 'Mendes', 'I take the photos.', 'curls black olive'],
  ['翔太', '石田', '', 'swept black tan'],
  ['Samuel', 'Adeyemi', 'Pacing the six-minute group.', 'short black dark'],
  ['Tessa', 'Vermeulen', 'Back after an injury.', 'bob red fair'],
  ['Umar', 'Siddiqui', '', 'swept black brown'],
  ['結衣', '松井', '海沿いのコースがおすすめです。', 'long black tan'],
  ['Viktor', 'Hale', 'Rain or shine.', 'bald brown fair'],
  ['Wen', 'Liao', 'Collecting sunrise pictures.', 'short black tan'],
  ['Ximena', 'Duarte', '', 'bun brown olive'],
  ['蓮', '岡本', '仕事の前に5キロ。', 'swept brown tan'],
  ['Yara', 'Haddouch', 'Weekend long runs.', 'curls black brown'],
  ['Zoe', 'Papadakis', '', 'long brown fair'],
  ['Arjun', 'Mehta', 'Learning to enjoy slow runs.', 'swept black brown'],
  ['さくら', '平野', 'よろしくお願いします！', 'bob brown tan'],
  ['Callum', 'Reid', '', 'short red fair'],
  ['Dina', 'Koskinen', 'Orienteering convert.', 'bun grey fair'],
  ['Emeka', 'Uche', 'Drummer, baker, runner.', 'short black dark'],
  ['悠真', '村上', '', 'short black tan'],
  ['Freya', 'Holm', 'Cold water afterwards, always.', 'long blond fair'],
  ['George', 'Tilney', '', 'short grey fair'],
  ['Hana', 'Novotna', 'Counting laps so that you need not.', 'bob brown fair'],
  ['直樹', '和田', '写真と散歩と走ること。', 'swept grey tan'],
] as const

const addNeighbours = ({database}: World, imageOrigin: string) =>
  neighbours.map(([firstName, lastName, bio, look], index) => {
    const userId = `sample-neighbour-${String(index + 1).padStart(2, '0')}`
    const url = imageOrigin + portraitPath(look, index)
    database.write({
      [`userSettings/${userId}`]: {
        bio,
        creationTimestamp: Date.now() - 400 * DAY,
        firstName,
        fullName: fullNameOf({firstName, lastName}),
        lastName,
        phoneNumber: neighbourNumber(index),
        profilePhotos: index % 7 === 4 ? null : {main: {order: 1, url}},
      },
    })
    return userId
  })

export function addSampleGroups(world: World) {
  const {database, storageOrigin: imageOrigin} = world
  const now = Date.now()
  const people = addNeighbours(world, imageOrigin)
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
        'We meet at the old ferry pier, run along the water and are back before the first meeting of the day. Three paces, nobody runs alone, and there is always coffee afterwards.',
      hasGroupSearch: true,
      locationName: 'Old Ferry Pier',
      requirements: 'Be kind, be visible in the dark, and tell us if you turn back early.',
      timezone: 'America/New_York',
      vanityUrl: 'harbour-runners',
    },
    settings: {linkWebsite: 'https://example.com/harbour-runners'},
  })
  fill(runners, [member.userId, ...people], 380)
  setLeader(database, runners, 'sample-neighbour-21')
  const away = people.slice(7, 10).map(userId => [userId, false] as const)
  setMembersVisible(database, runners, Object.fromEntries(away))
  database.write({
    'vanityUrls/harbour-runners': runners,
    [`memberFieldResponses/${runners}/${leader.userId}/-K1-route/valueString`]:
      'The lighthouse loop',
    [`memberFieldResponses/${runners}/sample-neighbour-04/-K1-route/valueString`]: '海沿いの道',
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
        'Good to have you with us! Come to the pier on Tuesday or Saturday at 6:30, look for the yellow flag, and say hello.',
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
      'sample-neighbour-11': true,
      'sample-neighbour-16': true,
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
        'Forty beds, one greenhouse and a compost heap we are unreasonably proud of. Beds are few, so an admin writes back to everyone who asks to join.',
      locationName: 'Mill Lane 14',
      newMemberSettings: {emergencyContact: true, phoneNumber: true},
      requirements: 'Two hours of shared work a month.',
    },
    settings: {newMemberApprovalPolicy: 'manual'},
  })
  fill(garden, people.slice(4, 16), 240)
  database.write({
    [`communityMemberPrivateInfo/${garden}/${leader.userId}`]: {
      email: leader.email,
      emergencyContactName: 'Anders Lindqvist',
      emergencyContactPhoneNumber: '+12025550199',
      emergencyContactRelationship: 'Brother',
      phoneNumber: leader.phoneNumber,
    },
  })
  // Restricts inviting to the roles of the group, because invited people join without approval.
  for (const {id} of readRoles(database, garden)) {
    database.write({[`communityRoles/${garden}/${id}/permissions/invitesCreate`]: true})
  }
  const requests = ['sample-neighbour-20', 'sample-neighbour-32'].flatMap((userId, index) => [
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
    ownerId: 'sample-neighbour-16',
    profile: {
      ...pictures('exchange'),
      description:
        '日本語と英語を半分ずつ話す、日曜日の午後の集まりです。初めての方も、話すのが苦手な方も歓迎します。Half the afternoon in Japanese, half in English.',
      locationName: '中央図書館 2階',
      timezone: 'Asia/Tokyo',
    },
  })
  fill(exchange, [member.userId, ...people.slice(22, 34)], 110)

  const pottery = createGroup(database, {
    createdAt: now - 60 * DAY,
    groupId: 'sample-pottery',
    name: 'Thursday Pottery Wheel',
    ownerId: 'sample-neighbour-13',
    profile: {
      ...pictures('pottery'),
      description: 'Eight wheels, eight people, every Thursday evening.',
      isGroupFull: true,
      locationName: 'Kiln Street Studio',
    },
  })
  fill(pottery, people.slice(33, 40), 50)
  leaveGroup(database, pottery, 'sample-neighbour-36')
}
