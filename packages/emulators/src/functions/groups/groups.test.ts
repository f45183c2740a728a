import {get, ref, set} from 'firebase/database'
import {emulators, listenTo, post, signInAs, withBackEnd} from '../../testBackEnd.ts'
import type {Client} from '../../testBackEnd.ts'
import {samplePeople} from '../../samples/samplePeople.ts'

withBackEnd()

const {leader, member, visitor} = samplePeople
const runners = 'sample-runners'
const garden = 'sample-garden'

describe('groups', () => {
  it('stores a new membership in one update, and updates the member count', async () => {
    const {call, database} = await signInAs(visitor.userId)
    const settings = listenTo(database, `userSettings/${visitor.userId}`)
    const count = listenTo(database, `communityProfiles/${runners}/metrics/countActiveMembers`)
    await settings.until(() => settings.values.length === 1)
    await count.until(() => count.values.length === 1)
    const answer = await call('members-joinCommunity', {communityId: runners})
    expect(answer).toMatchObject({member: {fullName: 'Noor Haddad', id: visitor.userId}})
    await settings.until(() => settings.values.length === 2)
    expect(settings.values[1]).toMatchObject({
      communities: {[runners]: true},
      groupSettings: {[runners]: {onboardingRequired: true}},
    })
    await call('members-joinCommunity', {communityId: runners})
    await count.until(() => count.values.length === 2)
    expect(Number(count.values[1]) - Number(count.values[0])).toBe(1)
    expect(settings.values).toHaveLength(2)

    await call('api-remove', {communityId: runners, type: 'communityMember'})
    await count.until(() => count.values.length === 3)
    expect(count.values[2]).toBe(count.values[0])
    expect(await call('api-fetch', {communityId: runners, type: 'communityState'})).toBeNull()
  })

  it.each([
    ['a group that approves each member', {}, garden, '', 'permission-denied'],
    ['a full group', {}, 'sample-pottery', '', 'failed-precondition'],
    ['an account that always needs approval', {sb: true}, runners, '', 'permission-denied'],
    ['a shareable link', {}, garden, 'link', 'permission-denied'],
    ["another person's invite", {}, garden, 'others', 'permission-denied'],
    ['an invite by a member who isn’t a leader', {}, garden, 'members', 'permission-denied'],
    ['a valid invite', {}, garden, 'valid', null],
  ])('joining: %s', async (_, claims, communityId, inviteId, refusal) => {
    const invite = {communityId: garden, owner: {userId: leader.userId}, type: 'personal'}
    emulators.world.database.write({
      'invites/personal/link': {...invite, type: 'share'},
      'invites/personal/members': {...invite, owner: {userId: 'sample-neighbour-05'}},
      'invites/personal/others': invite,
      'invites/personal/valid': invite,
      [`userSettings/${visitor.userId}/personalInviteIds`]: {members: true, valid: true},
    })
    await post('/test/claims', {claims, userId: visitor.userId})
    const {call} = await signInAs(visitor.userId)
    const outcome = call('members-joinCommunity', {communityId, inviteId}).then(
      () => null,
      (error: {code: string}) => error.code.replace('functions/', ''),
    )
    expect(await outcome).toBe(refusal)
  })

  it('applies the approval requirement of an account to events and purchases too', async () => {
    await post('/test/claims', {claims: {sb: true}, userId: visitor.userId})
    const {call} = await signInAs(visitor.userId)
    const answer = {eventId: 'sample-weekly', rsvpStatus: 'yes', userId: visitor.userId}
    expect(await call('events-updateOneRsvp', answer)).toEqual({error: 'approval-required'})
    const purchase = {communityId: 'sample-climbers', priceId: 'climbers-monthly'}
    await expect(call('stripe-createSubscription', purchase)).rejects.toMatchObject({
      code: 'functions/permission-denied',
    })
  })

  it('lets leaders approve a pending request, and users withdraw it', async () => {
    const [asking, leading] = [await signInAs(visitor.userId), await signInAs(leader.userId)]
    const request = {communityId: garden, prospectUserId: visitor.userId}
    const pending = `userSettings/${visitor.userId}/prospectiveCommunities/${garden}`
    const approve = ({call}: Client) => call('members-approveCommunityProspect', request)
    const noRequest = {code: 'functions/failed-precondition'}

    await expect(approve(leading)).rejects.toMatchObject(noRequest)
    await asking.call('members-requestToJoin', {communityId: garden, inviteId: ''})
    await expect(approve(asking)).rejects.toMatchObject({code: 'functions/permission-denied'})
    await set(ref(asking.database, pending), null)
    await expect(approve(leading)).rejects.toMatchObject(noRequest)

    await asking.call('members-requestToJoin', {communityId: garden, inviteId: ''})
    await approve(leading)
    expect((await get(ref(asking.database, `communities/${garden}/name`))).exists()).toBe(true)
    expect((await get(ref(asking.database, pending))).exists()).toBe(false)
  })

  it('changes nothing if the new link is taken, and otherwise stores the name in both records', async () => {
    const {call, database} = await signInAs(leader.userId)
    const save = (vanityUrl: string) => {
      const communityProfile = {communityName: 'Green Lane', vanityUrl}
      return call('community-updateCommunityProfile', {communityId: garden, communityProfile})
    }
    const names = () =>
      Promise.all(
        [`communities/${garden}/name`, `communityProfiles/${garden}/communityName`].map(
          async path => (await get(ref(database, path))).val(),
        ),
      )
    const before = await names()
    expect(await save('harbour-runners')).toEqual({statusCode: 'vanity-url-already-exists'})
    expect(await names()).toEqual(before)
    await save('green-lane')
    expect(await names()).toEqual(['Green Lane', 'Green Lane'])
    // Former links stay reserved, because they may be printed on posters.
    await save('greener-lane')
    const taken = call('community-updateCommunityProfile', {
      communityId: runners,
      communityProfile: {vanityUrl: 'green-lane'},
    })
    expect(await taken).toEqual({statusCode: 'vanity-url-already-exists'})
  })

  it('sends no more updates to a removed member', async () => {
    const [{database}, {call}] = [await signInAs(member.userId), await signInAs(leader.userId)]
    const members = listenTo(database, `communityActiveMembers/${runners}`)
    await members.until(() => members.values.length === 1)
    const removal = {communityId: runners, memberUserId: member.userId, type: 'communityMember'}
    await call('api-remove', removal)
    await members.until(() => members.errors.length === 1)
    expect(members.values).toHaveLength(1)
  })

  it('assigns roles with their permissions, and keeps at least one admin', async () => {
    const [leading, other] = [await signInAs(leader.userId), await signInAs(member.userId)]
    const role = {communityId: runners, name: 'Hosts', type: 'role', userIds: [member.userId]}
    await expect(other.call('api-create', role)).rejects.toMatchObject({
      code: 'functions/permission-denied',
    })
    const roleId = await leading.call('api-create', role)
    await leading.call('api-update', {
      communityId: runners,
      pagesWriteRoleIds: [roleId],
      type: 'rolePermissions',
    })
    const fetchState = {communityId: runners, type: 'communityState'}
    // Permissions without a role apply to all members. The lists omitted above were emptied.
    expect(await other.call('api-fetch', fetchState)).toMatchObject({
      rolePermissions: {eventsWrite: true, pagesWrite: true},
    })
    const outsider = await signInAs('sample-neighbour-12')
    const theirs = await outsider.call('api-fetch', fetchState)
    expect(theirs).toMatchObject({rolePermissions: {eventsWrite: true, invitesCreate: true}})
    expect(theirs).not.toHaveProperty('rolePermissions.pagesWrite')
    expect(theirs).not.toHaveProperty('rolePermissions.admin')

    const {communityRoles} = (await leading.call('api-fetch', fetchState)) as {
      communityRoles: {id: string}[]
    }
    const removeAdmin = (userId: string) =>
      leading.call('api-remove', {roleId: communityRoles[0]?.id, type: 'roleMember', userId})
    await removeAdmin('sample-neighbour-21')
    await expect(removeAdmin(leader.userId)).rejects.toMatchObject({
      code: 'functions/failed-precondition',
    })
  })

  it('lets leaders swap two roles, and ignores deleted ones', async () => {
    const [leading, other] = [await signInAs(leader.userId), await signInAs(member.userId)]
    const readOrder = async () => {
      const state = await leading.call('api-fetch', {communityId: runners, type: 'communityState'})
      return (state as {communityRoles: {id: string}[]}).communityRoles
        .slice(0, 2)
        .map(({id}) => id)
    }
    const [first = '', second = ''] = await readOrder()
    const swap = {communityId: runners, contentType: 'roles', itemId: first, otherItemId: second}
    await expect(other.call('content-swapItemsOrder', swap)).rejects.toMatchObject({
      code: 'functions/permission-denied',
    })
    await leading.call('content-swapItemsOrder', {...swap, otherItemId: 'gone'})
    expect(await readOrder()).toEqual([first, second])
    await leading.call('content-swapItemsOrder', swap)
    expect(await readOrder()).toEqual([second, first])
  })

  it('rejects an outdated app version if a test requires it', async () => {
    await post('/test/outdated', {name: 'members-joinCommunity'})
    const {call} = await signInAs(visitor.userId)
    await expect(call('members-joinCommunity', {communityId: runners})).rejects.toMatchObject({
      code: 'functions/failed-precondition',
      details: {preconditionType: 'min-code-version'},
    })
  })
})
