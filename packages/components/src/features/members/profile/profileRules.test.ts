import {
  findInstagramHandle,
  findProfileOffers,
  listShownGroups,
  Relation,
  withProtocol,
} from './profileRules'

const member = {fullName: 'Kenji', memberSinceMonth: 'Jul', memberSinceYear: 2023}
const view = {
  activeCommunityMember: {},
  canNavigateToChat: true,
  disableChat: false,
  interactive: true,
  isContextActive: true,
  isLeader: false,
  member,
  readOnly: false,
  relation: Relation.MEMBER,
  requestedPlanId: '',
} satisfies Parameters<typeof findProfileOffers>[0]

it.each<[string, Partial<Parameters<typeof findProfileOffers>[0]>, string]>([
  ['a member', {}, 'showChat showMemberSince'],
  ['oneself', {relation: Relation.SELF}, 'showEdit showMemberSince'],
  ['a leader', {isLeader: true}, 'showAdminActions showChat showMemberSince'],
  ['a leader elsewhere', {isContextActive: false, isLeader: true}, 'showChat showMemberSince'],
  ['somebody from outside', {activeCommunityMember: null}, 'showChat'],
  [
    'a rep who sees a newcomer',
    {
      member: null,
      relation: Relation.PROSPECT,
      activeCommunityMember: {ambassadorStatus: 'active'},
    },
    'showChat showJoinRequest',
  ],
  [
    'a leader who sees a newcomer with a plan',
    {isLeader: true, member: null, relation: Relation.PROSPECT, requestedPlanId: 'yearly'},
    'showChat showPlanRequest',
  ],
  [
    'a leader in a window for reading',
    {isLeader: true, readOnly: true},
    'showChat showMemberSince',
  ],
])('a profile offers %s what is theirs', (_, change, expected) => {
  const offers = Object.entries(findProfileOffers({...view, ...change}))
  expect(offers.flatMap(([name, isOffered]) => (isOffered ? name : [])).join(' ')).toBe(expected)
})

it.each([
  ['example.com/me', 'https://example.com/me'],
  ['signout', 'https://signout'],
  ['example.com:8080', 'https://example.com:8080'],
  ['http://example.com', 'http://example.com'],
  ['mailto:me@example.com', 'mailto:me@example.com'],
])('reads the address %s as %s', (link, expected) => expect(withProtocol(link)).toBe(expected))

it('knows a handle from an address', () => {
  expect(findInstagramHandle('https://www.instagram.com/run.kenji_5/?hl=en')).toBe('run.kenji_5')
  expect(findInstagramHandle('https://example.com/instagram')).toBe('')
})

it('lists the groups that a person shows by name, as far as they are known', () => {
  const groups = {a: true, b: true, hidden: false, unknown: true}
  const profiles = {a: {communityName: ' zebra'}, b: {communityName: 'Apple'}, hidden: {}}
  expect(listShownGroups({groups}, profiles).map(({communityId}) => communityId)).toEqual([
    'b',
    'a',
  ])
})
