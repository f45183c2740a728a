import {accessRules, isAllowed} from '../accessRules.ts'
import {toPath} from '../database/Database.ts'
import {HOUR} from '../durations.ts'
import {createGroup} from '../records/createGroup.ts'
import {joinGroup} from '../records/groupMembers.ts'
import {openTestWorld, personOf} from '../testWorld.ts'
import {samplePeople} from '../samples/samplePeople.ts'

const group = 'sample-runners'
const choir = 'sample-choir'
const leader = samplePeople.leader.userId
const member = samplePeople.member.userId
const supporter = samplePeople.supporter.userId
const neighbour = 'sample-neighbour-04'

const {call, world} = openTestWorld()
const {database} = world

const since = (time: number) => ({i: 'createdAt', sp: time})
const fromNow = since(Date.now() + HOUR)

/** The columns of the table below, from the least to the most access. */
const people = {
  nobody: null,
  visitor: {...personOf('visitor'), isAnonymous: true},
  leaderElsewhere: personOf('elsewhere'),
  removed: personOf('removed'),
  waiting: personOf('waiting'),
  member: personOf('plain'),
  captain: personOf(member),
  leader: personOf(leader),
}

beforeAll(async () => {
  for (const id of ['elsewhere', 'plain', 'removed', 'waiting']) {
    database.write({[`userSettings/${id}/firstName`]: id})
  }
  database.write({[`stripe/communityToAccountMap/${group}`]: 'acct'})
  createGroup(database, {groupId: 'other', name: 'Other', ownerId: 'elsewhere'})
  for (const id of ['plain', 'removed']) joinGroup(database, group, id)
  await call(leader, 'api-remove', {
    communityId: group,
    memberUserId: 'removed',
    type: 'communityMember',
  })
  await call('waiting', 'members-requestToJoin', {communityId: group})
})

it.each([
  ['a group’s page', `communityProfiles/${group}`, 'rrrrrrrr'],
  ['a public event', 'events/v2/sample-weekly', 'rrrrrrrr'],
  ['a profile', `userProfiles/${neighbour}`, 'rrrrrrrr'],
  ['a waiver', `eSignDocuments/byCommunity/${group}`, '--rrrrrr'],
  ['the group’s own record', `communities/${group}`, '-----rrr'],
  ['its members', `communityActiveMembers/${group}`, '-----rrr'],
  ['its topics’ messages', `messages/${group}`, '-----rrr'],
  ['its events', `communityEvents/${group}`, '-----rrr'],
  ['its photos', `communityPhotos/${group}`, '-----rrr'],
  ['its pages', 'documents/sample-page-routes', '-----rrr'],
  ['an event’s attendance', 'eventAttendance/v2/sample-weekly', '-----rrr'],
  ['an event’s chat', 'chatMessages/sample-weekly', '-----rrr'],
  ['an icebreaker’s answers', `memberFieldResponses/${group}/${neighbour}`, '-----rrr'],
  ['a private topic', 'chatMessages/sample-captains-table', '------rr'],
  ['members’ attendance counts', `communityMemberMetrics/${group}`, '-------r'],
  ['join requests', `communityProspects/${group}`, '-------r'],
  ['inactive members', `communityHiddenMembers/${group}`, '-------r'],
  ['former members', `communityAlumni/${group}`, '-------r'],
  ['private answers', `communityMemberPrivateInfo/${group}/${neighbour}`, '-------r'],
  [
    'answers of a join request that was never sent',
    `communityMemberPrivateInfo/${group}/new`,
    '--------',
  ],
  ['drafts', `communityDraftEvents/${group}`, '-------r'],
  ['invited addresses', `invites/communityInvitees/${group}`, '-------r'],
  ['feedback', `communityFeedback/${group}`, '-------r'],
  ['the payout account’s status', 'stripe/accounts/acct', '-----rrr'],
  ['the payout account’s bank', 'stripe/payoutPlaces/acct', '-------r'],
  ['payments', `stripe/communityPayments/${group}`, '-------r'],
  ['the group’s subscriptions', `stripe/subscriptions/byGroup/${group}`, '-------r'],
  ['an event’s payments', `stripe/eventPayments/${group}/sample-weekly`, '-------r'],
  ['the Mailchimp key', `communityAdmin/${group}`, '-------r'],
  ['another user’s settings', `userSettings/${neighbour}`, '--------'],
  ['cards', `stripe/users/${neighbour}`, '--------'],
  ['bills', `stripe/userPayments/${neighbour}`, '--------'],
  ['signatures', 'eSignatures', '--------'],
  ['contacts', `uploadedContacts/${neighbour}`, '--------'],
  ['invitations', 'invites/personal', '--------'],
  ['discount codes', 'benefits', '--------'],
  ['data of the payment provider', 'paymentProvider', '--------'],
  ['sign-in codes and links', 'auth/signInAttempts', '--------'],
])('restricts reading %s', (_, path, expected) => {
  const results = Object.values(people).map(person =>
    isAllowed(world, 'read', toPath(path), person, undefined, fromNow) ? 'r' : '-',
  )
  expect(results.join('')).toBe(expected)
})

it.each([
  ['chatLinkPreviews', 'createdAt'],
  ['chatMessages', 'createdAt'],
  ['chatPhotos', 'creationTimestamp'],
  ['chatUpdates', 'updateTimestamp'],
  ['polls/byChat', 'createdAt'],
])('hides %s sent before a member joined a private chat', (list, i) => {
  const threadId = 'sample-captains-table'
  const joinedAt = Date.now() - HOUR
  database.write({[`userChatState/community/${group}/${member}/${threadId}/joinedAt`]: joinedAt})
  const mayRead = (query?: object) =>
    isAllowed(world, 'read', toPath(`${list}/${threadId}`), personOf(member), undefined, query)
  expect(mayRead({i, sp: joinedAt})).toBe(true)
  expect([{i, sp: joinedAt - 1}, {i, l: 100}, undefined].some(mayRead)).toBe(false)
})

it('omits link previews sent before the member joined', async () => {
  const threadId = 'sample-captains-table'
  const joinedAt = Date.now() - HOUR
  database.write({
    [`chatLinkPreviews/${threadId}`]: {
      early: {createdAt: joinedAt - 1, title: 'The surprise'},
      late: {createdAt: joinedAt, title: 'The cake'},
    },
    [`userChatState/community/${group}/${member}/${threadId}/joinedAt`]: joinedAt,
  })
  const previews = {chatId: threadId, type: 'chatLinkPreviews'}
  expect(Object.keys(await call<object>(member, 'api-fetch', previews))).toEqual(['late'])
})

const questionsPath = `communityProfiles/${group}/newMemberSettings/customQuestions`
const answers = `memberFieldResponses/${group}/${member}`
const topic = `communities/${group}/communityThreads/sample-saturdays`
const joined = `threadState/${member}/${group}/sample-saturdays/currentStateTimestamp`
const joinTime = (threadId: string, userId: string) =>
  `chatMembers/${threadId}/members/${userId}/joinTimestamp`
const offers = `stripe/subscriptions/membershipPlanAssignments/${choir}`
const trials = `stripe/subscriptions/freeTrialOverrides/${choir}`
const request = `stripe/subscriptions/membershipPlanRequests/${choir}/${member}`

it.each([
  ['a name', member, `userSettings/${member}/fullName`, 'Ken', true],
  ['an empty name', member, `userSettings/${member}/fullName`, '', false],
  ['an empty last name', member, `userSettings/${member}/lastName`, '', true],
  ['an object as a name', member, `userSettings/${member}/fullName`, {first: 'Ken'}, false],
  ['a group’s name', leader, `communityProfiles/${group}/communityName`, 'Runners', true],
  [
    'an object as a group’s name',
    leader,
    `communityProfiles/${group}/communityName`,
    {a: 1},
    false,
  ],
  ['a question to new members', leader, `${questionsPath}/size`, 'Your size?', true],
  ['the deletion of all questions to new members', leader, questionsPath, null, true],
  [
    'an object as a question to new members',
    leader,
    `${questionsPath}/size`,
    {text: 'Your size?'},
    false,
  ],
  ['an icebreaker question', leader, `memberFieldSpecs/${group}/new`, {prompt: 'Why?'}, true],
  ['a string as an icebreaker question', leader, `memberFieldSpecs/${group}/new`, 'Why?', false],
  ['an object as a welcome message', leader, `welcomeMessages/${group}/message`, {a: 1}, false],
  ['a number as a welcome message', leader, `welcomeMessages/${group}/message`, 5, false],
  ['a welcome message', leader, `welcomeMessages/${group}/message`, 'Hello', true],
  ['an answer', member, `${answers}/-K1-route/valueString`, 'The pier', true],
  ['a string instead of all answers', member, answers, 'The pier', false],
  ['the current time as the time of joining a topic', member, joined, {'.sv': 'timestamp'}, true],
  ['a future time of joining a topic', member, joined, Date.now() + HOUR, false],
  ['the time of joining an event’s chat', neighbour, joinTime('sample-weekly', neighbour), 1, true],
  [
    'the time of joining an event’s chat as a non-member',
    'elsewhere',
    joinTime('sample-weekly', 'elsewhere'),
    1,
    false,
  ],
  [
    'the time of joining a private topic',
    neighbour,
    joinTime('sample-captains-table', neighbour),
    1,
    false,
  ],
  [
    'an earlier time of joining a private topic as one of its members',
    member,
    joinTime('sample-captains-table', member),
    1,
    false,
  ],
  ['a value below a topic’s name', leader, `${topic}/name/en`, 'Saturdays', false],
  [
    'a group of the user on their profile',
    member,
    `userProfiles/${member}/groups/${group}`,
    true,
    true,
  ],
  [
    'a group of other users on the user’s profile',
    member,
    `userProfiles/${member}/groups/sample-garden`,
    true,
    false,
  ],
  ['a request for a plan', member, request, 'choir-reduced', true],
  ['a request for an unknown plan', member, request, 'no-such-plan', false],
  ['a plan for a member', leader, `${offers}/${supporter}`, 'choir-reduced', true],
  ['a plan for an unknown user', leader, `${offers}/elsewhere`, 'choir-reduced', false],
  ['a member’s trial', leader, `${trials}/${supporter}`, {freeTrialNumDays: 3}, true],
  ['a trial with an invalid end', leader, `${trials}/${supporter}`, {freeTrialEnd: 1e18}, false],
  ['a trial with an unknown field', leader, `${trials}/${supporter}`, {note: 'Pay here'}, false],
])('checks writes of %s', (_, userId, path, value, isOpen) => {
  expect(isAllowed(world, 'write', toPath(path), personOf(userId), value)).toBe(isOpen)
})

/** Returns the paths of all access rules that `writerId` may write, with `userId` as the user in them. */
function listWritablePaths(writerId: string, userId: string) {
  const writer = personOf(writerId)
  const ids: Record<string, string[]> = {
    $account: ['acct'],
    $field: ['bio', 'description'],
    $group: [group],
    $page: ['sample-page-routes'],
    $thread: ['sample-captains-table', 'sample-saturdays', 'sample-weekly'],
    $user: [userId],
  }
  const values = [null, true, 0, '', writerId, {'.sv': 'timestamp'}]
  return accessRules
    .flatMap(([pattern]) =>
      pattern.split('/').reduce<string[]>(
        (parents, step) => {
          const keys = step.startsWith('$') ? (ids[step] ?? ['new']) : step.split('|')
          return parents.flatMap(parent => keys.map(key => `${parent}/${key}`))
        },
        [''],
      ),
    )
    .map(path => path.slice(1))
    .filter(path => values.some(value => isAllowed(world, 'write', toPath(path), writer, value)))
}

it('doesn’t let members and other groups’ leaders write data of the group or of other users', () => {
  const paths = ['elsewhere', member].flatMap(writerId => listWritablePaths(writerId, neighbour))
  expect(paths).toEqual([])
})

it('lets members change none of their member, attendance and payment records, except their card and plan request', () => {
  const paths = listWritablePaths('plain', 'plain')
  expect(paths.filter(path => /^(communityMember|eventAttendance|stripe)/.test(path))).toEqual([
    'stripe/users/plain/paymentMethod',
    `stripe/subscriptions/membershipPlanRequests/${group}/plain`,
  ])
})

it('rejects deletions of others’ messages, and future timestamps, which would hide earlier deletions', async () => {
  const threadId = 'sample-captains-table'
  const message = {content: 'Hello', ownerId: member}
  await call(member, 'chat-sendNewMessage', {message, messageId: 'm1', threadId})
  const path = toPath(`deletions/privateChatScoped/${threadId}/d1`)
  const mayDelete = (timestamp: unknown, ownerId: string = member) =>
    isAllowed(world, 'write', path, personOf(ownerId), {messageId: 'm1', ownerId, timestamp})
  const times = [{'.sv': 'timestamp'}, Date.now() + HOUR]
  expect(times.map(time => mayDelete(time))).toEqual([true, false])
  // Another participant can't delete the message.
  const other = 'sample-neighbour-11'
  expect(database.read(`chatMembers/${threadId}/members/${other}`)).not.toBeNull()
  expect(mayDelete(times[0], other)).toBe(false)
})

it('rejects a free trial that is written into an invitation', async () => {
  await call(member, 'api-create', {
    communityId: group,
    type: 'personalInvite',
    userId: 'elsewhere',
  })
  const [inviteId] = Object.keys(
    database.read<object>('userSettings/elsewhere/personalInviteIds') ?? {},
  )
  const trial = {
    communityId: group,
    deeplink: `/g/${group}`,
    freeTrialDurationDays: 9999,
    owner: {userId: member},
  }
  const path = ['invites', 'personal', String(inviteId), 'membership']
  expect(isAllowed(world, 'write', path, personOf(member), trial)).toBe(false)
})

it('hides a group on its members’ profiles once it is private', () => {
  const path = `userProfiles/plain/groups/${group}`
  expect(database.read(path)).toBe(true)
  database.write({[`communities/${group}/settings/isPrivate`]: true})
  expect(database.read(path)).toBeNull()
  expect(isAllowed(world, 'write', toPath(path), personOf('plain'), true)).toBe(false)
  database.write({[`communities/${group}/settings/isPrivate`]: null})
})

it('lets new members join even if another member has stored invalid counters', async () => {
  const path = `userImpressions/${member}/NotificationCenterScreen/lastTimestamp`
  expect(isAllowed(world, 'write', toPath(path), personOf(member), {a: 1})).toBe(true)
  database.write({[path]: {a: 1}})
  await call('newcomer', 'members-joinCommunity', {communityId: group})
  expect(database.read(`communityMembers/${group}/newcomer`)).not.toBeNull()
})

it('accepts a resent new page, but no other page under the same id', () => {
  const page = {communityId: group, ownerId: leader, title: 'Rules'}
  const mayWrite = (value: object) =>
    isAllowed(world, 'write', ['documents', 'new-page'], personOf(leader), value)
  expect(mayWrite(page)).toBe(true)
  database.write({'documents/new-page': {...page, creationTimestamp: 1}})
  expect([page, {...page, title: 'Others'}].map(mayWrite)).toEqual([true, false])
})
