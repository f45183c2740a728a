/*
 * Checks the access rules from the outside: signs in sample people through the Firebase client and
 * tries reads, writes and listeners against the emulated back end. Two tables cover single
 * requests, each with a person, a path and the expected answer. The other tests change rights
 * while a listener is open, or look at what the back end prints.
 */
import {get, ref, set, update} from 'firebase/database'
import {emulators, listenTo, signInAs, start, withBackEnd} from '../testBackEnd.ts'
import {samplePeople} from '../samples/samplePeople.ts'

withBackEnd()

const {leader, member, visitor} = samplePeople
const runners = 'sample-runners'
const garden = 'sample-garden'

describe('access rules', () => {
  // The columns are the title, the person, the path and whether the read is allowed. Hidden
  // members need both a refused and a permitted neighbour, to show that the rule looks at the
  // single record. The last row is refused even to a leader because no rule is as short as its
  // path.
  it.each([
    ['their own settings', visitor, `userSettings/${visitor.userId}`, true],
    ["another's settings", visitor, `userSettings/${member.userId}`, false],
    ["a group's page", visitor, `communityProfiles/${runners}`, true],
    ["a group's members from outside", visitor, `communityActiveMembers/${runners}`, false],
    ["a group's members from inside", member, `communityActiveMembers/${runners}`, true],
    ['hidden members as a member', member, `communityHiddenMembers/${runners}`, false],
    ['a hidden member', member, `communityMembers/${runners}/sample-neighbour-08`, false],
    ['a visible member', member, `communityMembers/${runners}/sample-neighbour-07`, true],
    ['requests as a member', member, `communityProspects/${runners}`, false],
    ['requests as a leader', leader, `communityProspects/${garden}`, true],
    ["another's private answers", member, `communityMemberPrivateInfo/${runners}/x`, false],
    ['a whole collection', leader, 'userSettings', false],
  ])('checks reading of %s', async (_, {userId}, path, isAllowed) => {
    const {database} = await signInAs(userId)
    // A refused read rejects the promise. Turning both outcomes into booleans lets one expectation
    // serve all rows.
    const outcome = get(ref(database, path)).then(
      () => true,
      () => false,
    )
    expect(await outcome).toBe(isAllowed)
  })

  // Rights have to be checked again when data changes, not only when the listener starts.
  it('cancels the chat listener of a participant who is removed', async () => {
    const [host, guest] = [await signInAs(leader.userId), await signInAs(member.userId)]
    const people = {communityId: runners, title: 'Relay', userIds: [member.userId]}
    const {threadId} = (await host.call('chat-createCommunityChat', people)) as {threadId: string}
    const reactions = listenTo(guest.database, `reactions/${threadId}`)
    // Waiting for the first value proves that the guest could read before the removal. Otherwise
    // the error might come from a listener that never had access.
    await reactions.until(() => reactions.values.length === 1)
    await host.call('api-remove', {threadId, type: 'chatMember', userId: member.userId})
    await reactions.until(() => reactions.errors.length === 1)
    expect(reactions.errors).toEqual(['PERMISSION_DENIED'])
  })

  // Here the right is lost through a block between two users, without a change to the attendance
  // list by the test.
  it('cancels the attendance listener of a guest whom the host blocks', async () => {
    const [host, guest] = [await signInAs(leader.userId), await signInAs(visitor.userId)]
    // 100,000,000 milliseconds are nearly 28 hours, so the event lies in the future.
    const event = {name: 'Picnic', timestamp: Date.now() + 100_000_000}
    const eventId = String(await host.call('events-createEvent', {event}))
    const list = listenTo(guest.database, `eventAttendance/v2/${eventId}`)
    await list.until(() => list.values.length === 1)
    await host.call('api-create', {type: 'userBlock', userId: visitor.userId})
    await list.until(() => list.errors.length === 1)
    expect(list.errors).toEqual(['PERMISSION_DENIED'])
  })

  it('logs the path of a rejected write and the user id', async () => {
    const lines: string[] = []
    // The back end is started again because the function that collects the printed lines is passed
    // at the start.
    await emulators.stop()
    await start({print: line => lines.push(line)})
    const {database} = await signInAs(leader.userId)
    // A leader may change the description but not the metrics. One forbidden field refuses the
    // whole update, and the printed path names that field.
    const changes = {description: 'x', metrics: null}
    const refusal = update(ref(database, `communityProfiles/${runners}`), changes)
    await expect(refusal).rejects.toMatchObject({code: 'PERMISSION_DENIED'})
    expect(lines).toContain(`Refused write: ${leader.userId}, communityProfiles/${runners}/metrics`)
  })

  // The fourth column is the value to write. The two rows for vanityUrl differ only in the link: a
  // leader can set one that is reserved for the group, but not any other.
  it.each([
    ['a member list', leader, `communityMembers/${runners}/${visitor.userId}`, {id: 1}, false],
    ['the list of leaders', leader, `communityProfiles/${runners}/leadUserIds/x`, true, false],
    [
      'the member count',
      leader,
      `communityProfiles/${runners}/metrics/countActiveMembers`,
      9,
      false,
    ],
    [
      'the list of the user’s groups',
      visitor,
      `userSettings/${visitor.userId}/communities/${runners}`,
      true,
      false,
    ],
    ['a description as a leader', leader, `communityProfiles/${runners}/description`, 'x', true],
    ['a description as a member', member, `communityProfiles/${runners}/description`, 'x', false],
    ['an unreserved link', leader, `communityProfiles/${runners}/vanityUrl`, 'taken', false],
    [
      'the reserved link',
      leader,
      `communityProfiles/${runners}/vanityUrl`,
      'harbour-runners',
      true,
    ],
  ])('checks writing of %s', async (_, {userId}, path, value, isAllowed) => {
    const {database} = await signInAs(userId)
    // Only PERMISSION_DENIED counts as a refusal, so a write that fails for another reason is
    // still reported as allowed.
    const outcome = set(ref(database, path), value).then(
      () => true,
      (error: {code: string}) => error.code !== 'PERMISSION_DENIED',
    )
    expect(await outcome).toBe(isAllowed)
  })
})
