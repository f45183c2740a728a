import {DAY} from '../durations.ts'
import {createGroup} from '../records/createGroup.ts'
import {joinGroup} from '../records/groupMembers.ts'
import type {World} from '../World.ts'
import {groupPicturePaths} from './pictures/sampleImages.ts'
import type {Motif} from './pictures/sampleScenes.ts'

type GroupToDiscover = {
  description: string
  id: string
  isPrivate?: boolean
  /** a name from `samplePlaces` */
  locationName: string
  /** the numbers of sample users (`sample-neighbour-…`), starting with the founder */
  members: number[]
  motif: Motif
  name: string
}

/** Groups for the discovery feed and search, in two cities. Some have similar names. */
const groups: GroupToDiscover[] = [
  {
    description:
      'Kayaks for everyone who can swim. We leave when the office lights go out and follow the sun down the harbour.',
    id: 'sample-paddlers',
    locationName: 'Old Ferry Pier',
    members: [29, 2, 7, 14, 19, 30, 36],
    motif: 'paddlers',
    name: 'Harbour Evening Paddlers',
  },
  {
    description: 'One book a month, read or not. Whoever chose it brings the cake.',
    id: 'sample-books',
    locationName: 'Café Marisol',
    members: [34, 5, 7, 12, 22],
    motif: 'books',
    name: 'Mill Lane Book Circle',
  },
  {
    description:
      'Fifty games, six tables, no experts. Come alone: somebody always needs a fourth player.',
    id: 'sample-games',
    locationName: 'Café Marisol',
    members: [35, 2, 14, 19, 13, 18, 23, 33, 38],
    motif: 'games',
    name: 'Harbour Board Games',
  },
  {
    description:
      'Drawing outdoors, whatever the wind does to the paper.\nBeginners sit in the middle.',
    id: 'sample-sketchers',
    locationName: 'Lighthouse Point',
    members: [37, 14, 26, 39],
    motif: 'sketchers',
    name: 'Lighthouse Sketchers',
  },
  {
    description: '公園を一周、約3キロ。桜の季節は特別コースです。Slow runners welcome.',
    id: 'sample-sakurazaka',
    locationName: '桜坂公園',
    members: [16, 24, 32, 4, 11, 20, 28],
    motif: 'cherryPath',
    name: '桜坂ランニングクラブ',
  },
  {
    description: '月に一度、夜の川沿いを歩きながら写真を撮ります。スマートフォンでも大丈夫です。',
    id: 'sample-tsukimi',
    locationName: '月見橋',
    members: [40, 24, 8, 36],
    motif: 'moonBridge',
    name: '月見橋フォト散歩',
  },
  {
    description: '市場で買って、みんなで作って、食べて、片づけるまで。',
    id: 'sample-kitchen',
    locationName: 'みなと市場',
    members: [1, 32, 8, 16, 28],
    motif: 'kitchen',
    name: 'みなと市場 料理の会',
  },
  {
    description: '静かに一時間読んで、お茶を飲みながら一時間話します。',
    id: 'sample-komorebi',
    locationName: '喫茶こもれび',
    members: [24, 1, 11],
    motif: 'leafLight',
    name: 'こもれび読書会',
  },
  {
    description: 'Twelve chairs, one long table, and a cook who changes every month.',
    id: 'sample-supper',
    isPrivate: true,
    locationName: 'Lighthouse Point',
    members: [13, 2, 5, 7, 14],
    motif: 'supper',
    name: 'Lighthouse Supper Table',
  },
]

export function addGroupsToDiscover({database, storageOrigin}: World) {
  const now = Date.now()
  for (const [index, group] of groups.entries()) {
    const {description, id, isPrivate, locationName, motif, name} = group
    const [founder = '', ...others] = group.members.map(
      number => `sample-neighbour-${String(number).padStart(2, '0')}`,
    )
    const {heroImageUrl, iconUrl} = groupPicturePaths(motif)
    const createdAt = now - (300 - index * 20) * DAY
    createGroup(database, {
      createdAt,
      groupId: id,
      name,
      ownerId: founder,
      profile: {
        description,
        heroImageUrl: storageOrigin + heroImageUrl,
        iconUrl: storageOrigin + iconUrl,
        locationName,
      },
      settings: isPrivate ? {isPrivate} : {},
    })
    for (const [place, userId] of others.entries()) {
      joinGroup(database, id, userId, {
        skipsOnboarding: true,
        joinedAt: createdAt + (place + 1) * 9 * DAY,
      })
    }
  }
}
