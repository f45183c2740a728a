import {
  findInstagramHandle,
  getProfileVisibility,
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
} satisfies Parameters<typeof getProfileVisibility>[0]

it.each<[string, Partial<Parameters<typeof getProfileVisibility>[0]>, string]>([
  ['a member', {}, 'showChat showMemberSince'],
  ['the user themselves', {relation: Relation.SELF}, 'showEdit showMemberSince'],
  ['a leader', {isLeader: true}, 'showAdminActions showChat showMemberSince'],
  [
    'a leader, in their own profile,',
    {isLeader: true, relation: Relation.SELF},
    'showAdminActions showCreateQuestions showEdit showMemberSince',
  ],
  [
    'a leader of another group, in their own profile,',
    {isContextActive: false, isLeader: true, relation: Relation.SELF},
    'showEdit showMemberSince',
  ],
  [
    'a leader of another group',
    {isContextActive: false, isLeader: true},
    'showChat showMemberSince',
  ],
  ['a user outside the group', {activeCommunityMember: null}, 'showChat'],
  [
    'a rep viewing a join request',
    {
      member: null,
      relation: Relation.PROSPECT,
      activeCommunityMember: {ambassadorStatus: 'active'},
    },
    'showChat showJoinRequest',
  ],
  [
    'a leader viewing a join request with a plan',
    {isLeader: true, member: null, relation: Relation.PROSPECT, requestedPlanId: 'yearly'},
    'showChat showPlanRequest',
  ],
  ['a leader in a read-only modal', {isLeader: true, readOnly: true}, 'showChat showMemberSince'],
])('shows %s the sections they may use', (_, change, expected) => {
  const visibility = Object.entries(getProfileVisibility({...view, ...change}))
  expect(visibility.flatMap(([name, isVisible]) => (isVisible ? name : [])).join(' ')).toBe(
    expected,
  )
})

it.each([
  ['example.com/me', 'https://example.com/me'],
  ['signout', 'https://signout'],
  ['example.com:8080', 'https://example.com:8080'],
  ['http://example.com', 'http://example.com'],
  ['mailto:me@example.com', 'mailto:me@example.com'],
])('completes the link %s to %s', (link, expected) => expect(withProtocol(link)).toBe(expected))

it('extracts the handle only from Instagram links', () => {
  expect(findInstagramHandle('https://www.instagram.com/run.kenji_5/?hl=en')).toBe('run.kenji_5')
  expect(findInstagramHandle('https://example.com/instagram')).toBe('')
})

it('lists the public groups whose profiles have loaded, sorted by name', () => {
  const groups = {a: true, b: true, hidden: false, unknown: true}
  const profiles = {a: {communityName: ' zebra'}, b: {communityName: 'Apple'}, hidden: {}}
  expect(listShownGroups({groups}, profiles).map(({communityId}) => communityId)).toEqual([
    'b',
    'a',
  ])
})
