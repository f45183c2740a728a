import {DAY} from '../durations.ts'
import {notifyOfTopic} from '../notifications/notifyOfMembers.ts'
import {leaveGroup} from '../records/groupMembers.ts'
import {openTestWorld} from '../testWorld.ts'
import type {MembershipStatus, Subscription} from './paymentRecords.ts'
import {processDueMemberships} from './processMemberships.ts'

const [choir, leader, payer, visitor] = [
  'sample-choir',
  'sample-leader',
  'sample-supporter',
  'sample-visitor',
]
const root = 'stripe/subscriptions'

let test: ReturnType<typeof openTestWorld>
beforeEach(() => {
  test = openTestWorld()
})

const read = <T>(path: string) => test.world.database.read<T>(path)
const write = (changes: Record<string, unknown>) => test.world.database.write(changes)
const subscription = (userId = payer) =>
  read<Subscription>(`${root}/byGroup/${choir}/${userId}`) as Subscription
const status = (groupId: string, userId: string) =>
  read<MembershipStatus>(`${root}/membershipStatus/${groupId}/${userId}`)
const assignment = (userId = payer) => `${root}/membershipPlanAssignments/${choir}/${userId}`
const payments = () =>
  Object.values(
    read<Record<string, {amountInCents: number}>>(`stripe/userPayments/${payer}`) ?? {},
  ).map(one => one.amountInCents)

it('lets people in also with a free trial of a century', async () => {
  const updates = {active: true, freeTrialNumDays: 36_500, membershipType: 'required'}
  await test.call(leader, 'stripe-updatePaidMembershipSettings', {communityId: choir, updates})
  await test.call(visitor, 'members-joinCommunity', {communityId: choir})
  expect(status(choir, visitor)?.status).toBe('trialing')
})

it('takes no longer message to the members than the form does', async () => {
  const save = (letters: number) =>
    test.call(leader, 'stripe-updatePaidMembershipSettings', {
      communityId: choir,
      updates: {
        active: true,
        leaderMessage: {body: 'S'.repeat(letters)},
        membershipType: 'supporting',
      },
    })
  await save(420)
  await expect(save(421)).rejects.toThrow('too long')
})

describe('a move to another plan', () => {
  it('charges nothing today, then the new price once, and is settled with that', () => {
    write({[assignment()]: 'choir-soloist'})
    expect(subscription()).toMatchObject({
      nextPeriodPriceId: 'choir-soloist',
      priceId: 'choir-singer',
    })
    expect(payments()).toEqual([1200])
    expect(test.printed.at(-1)).toContain('“Soloist”')
    const end = subscription().currentPeriodEndTimestamp
    processDueMemberships(test.world, end)
    processDueMemberships(test.world, end)
    expect(payments()).toEqual([1200, 3050])
    expect(subscription().nextPeriodPriceId).toBeUndefined()
    expect(read(assignment())).toBeNull()
  })

  it('to a dearer one need not be waited for', async () => {
    write({[assignment()]: 'choir-soloist'})
    const {id: subscriptionId} = subscription()
    const change = {communityId: choir, subscriptionId, tierId: 'choir-soloist'}
    await test.call(payer, 'stripe-changeSubscriptionPrice', change)
    await test.call(payer, 'stripe-changeSubscriptionPrice', change)
    expect(subscription()).toMatchObject({priceId: 'choir-soloist'})
    expect(subscription().nextPeriodPriceId).toBeUndefined()
    expect(payments()).toHaveLength(2)
  })

  it('back to the plan that is paid leaves nothing to come', () => {
    write({[assignment()]: 'choir-soloist'})
    write({[assignment()]: 'choir-singer'})
    expect(subscription().nextPeriodPriceId).toBeUndefined()
    expect(read(assignment())).toBeNull()
  })

  it('leaves a cancelled membership cancelled, and waits for its return', async () => {
    const {id: subscriptionId} = subscription()
    await test.call(payer, 'stripe-cancelSubscription', {subscriptionId})
    write({[assignment()]: 'choir-soloist'})
    expect(subscription()).toMatchObject({cancelAtPeriodEnd: true, priceId: 'choir-singer'})
    expect(subscription().nextPeriodPriceId).toBeUndefined()
    await test.call(payer, 'stripe-restoreSubscription', {subscriptionId})
    expect(subscription().nextPeriodPriceId).toBe('choir-soloist')
  })
})

describe('a request for a plan', () => {
  const ask = (userId: string) =>
    write({
      [`${root}/membershipPlanRequests/${choir}/${userId}`]: 'choir-reduced',
      [`userSettings/${userId}/prospectiveCommunities/${choir}`]: true,
    })
  const approve = (memberId: string, caller = leader) =>
    test.call(caller, 'stripe-setMembershipTier', {
      communityId: choir,
      memberId,
      membershipTierId: 'choir-reduced',
    })
  const isMember = (userId: string) => read(`communityMembers/${choir}/${userId}`) !== null

  it.each([
    ['lets a stranger in where an admin approves each newcomer', 'manual', true],
    ['leaves joining to a stranger where the door is open', 'automatic', false],
  ])('approved, %s', async (_, newMemberApprovalPolicy, isIn) => {
    write({[`communityProfiles/${choir}/newMemberApprovalPolicy`]: newMemberApprovalPolicy})
    ask(visitor)
    expect(test.printed.at(-1)).toMatch(/Notice to Maya .*Noor .*“Reduced fee”/)
    expect(read(`communityProspects/${choir}/${visitor}/status`)).toBe('pending')
    await approve(visitor)
    expect(test.printed.join()).toMatch(/Notice to Noor .*“Reduced fee” is ready/)
    await approve(visitor)
    expect([isMember(visitor), read(assignment(visitor))]).toEqual([isIn, 'choir-reduced'])
    expect(read(`${root}/membershipPlanRequests/${choir}/${visitor}`)).toBeNull()
    expect(read(`communityProspects/${choir}/${visitor}`)).toBeNull()
  })

  it('pulls nobody in who never asked, and is answered by leaders alone', async () => {
    await expect(approve(visitor)).rejects.toThrow('no open request')
    ask(visitor)
    await expect(approve(visitor, payer)).rejects.toThrow('lead')
  })

  const buySoloist = () =>
    test.call(payer, 'stripe-changeSubscriptionPrice', {
      communityId: choir,
      subscriptionId: subscription().id,
      tierId: 'choir-soloist',
    })
  const deletePlan = () =>
    test.call(leader, 'stripe-deleteMembershipTier', {communityId: choir, tierId: 'choir-reduced'})

  it.each([
    ['choice of another plan', buySoloist],
    ['plan', deletePlan],
    ['membership in the group', () => leaveGroup(test.world.database, choir, payer)],
  ])('outlives a renewal, and ends with the %s', async (_, end) => {
    const request = () => [
      read(`${root}/membershipPlanRequests/${choir}/${payer}`),
      read(`userSettings/${payer}/prospectiveCommunities/${choir}`),
    ]
    ask(payer)
    processDueMemberships(test.world, subscription().currentPeriodEndTimestamp)
    expect([...request(), payments().length]).toEqual(['choir-reduced', true, 2])
    await end()
    expect(request()).toEqual([null, null])
  })

  it('rejected, leaves the person free to choose another', async () => {
    ask(payer)
    await test.call(leader, 'stripe-rejectMembershipTierRequest', {
      communityId: choir,
      memberId: payer,
    })
    expect(read(`userSettings/${payer}/prospectiveCommunities/${choir}`)).toBeNull()
    expect(read(`${root}/membershipPlanRequests/${choir}/${payer}`)).toBeNull()
  })
})

describe('the settings of a paid membership', () => {
  const runners = 'sample-runners'
  const member = 'sample-member'
  const save = (updates: object, communityId = runners, requestId?: string) =>
    test.call(leader, 'stripe-updatePaidMembershipSettings', {
      __context: {requestId},
      communityId,
      updates: {active: true, freeTrialNumDays: 7, membershipType: 'required', ...updates},
    })
  const trialEnd = () => status(runners, member)?.currentPeriodEndTimestamp ?? 0
  const plan = {
    active: true,
    id: 'run',
    name: 'Runner',
    price: {amountInCents: 900, currency: 'usd', interval: 'month', intervalCount: 1},
    userVisible: true,
  }
  const prepare = () =>
    write({
      [`${root}/groupSettings/${runners}/membershipPlans/run`]: plan,
      [`stripe/communityToAccountMap/${runners}`]: 'acct_runners',
    })

  it('ask nobody to pay before the launch, which begins everybody’s trial once', async () => {
    write({[`${root}/groupSettings/${runners}`]: null})
    write({[`stripe/communityToAccountMap/${runners}`]: null})
    await expect(save({})).rejects.toThrow('no plan')
    write({[`${root}/groupSettings/${runners}/membershipPlans/run`]: plan})
    await expect(save({})).rejects.toThrow('no account')
    prepare()
    await save({active: false})
    expect(read(`communityProfiles/${runners}/membershipPlans`)).toBeNull()

    const before = Date.now()
    // The second time because the first answer got lost.
    await save({exemptRoleIds: []}, runners, 'launch')
    await save({exemptRoleIds: []}, runners, 'launch')
    expect(status(runners, leader)).toBeNull()
    const end = trialEnd()
    expect(end).toBeGreaterThanOrEqual(before + 7 * DAY)
    expect(end).toBeLessThan(before + 7 * DAY + 5000)
    await save({})
    expect(trialEnd()).toBe(end)
    await expect(save({active: false})).rejects.toThrow('too late')
    expect(read(`${root}/groupSettings/${runners}/active`)).toBe(true)
  })

  it('begin everybody’s trial anew when a free membership becomes required, and only then', async () => {
    prepare()
    await save({membershipType: 'supporting'})
    expect(status(runners, member)).toBeNull()
    write({[`communityProfiles/${runners}/membershipLaunchedAt`]: Date.now() - 90 * DAY})
    await save({})
    const end = trialEnd()
    expect(Math.round((end - Date.now()) / DAY)).toBe(7)
    await save({})
    expect(trialEnd()).toBe(end)
    // Nobody has to pay any more once the group is free to stay in again.
    await save({membershipType: 'supporting'})
    expect(status(runners, member)).toBeNull()
  })

  it('spare the holders of exempt roles until these are exempt no more', async () => {
    const roleId = 'sample-accompanists'
    write({[`communityRoleMembers/${choir}/${roleId}/${payer}`]: true})
    expect(status(choir, payer)?.status).toBe('paused')
    processDueMemberships(test.world, subscription().currentPeriodEndTimestamp + DAY)
    expect(payments()).toEqual([1200])
    // A save from a device that doesn't know the roles changes nothing about them.
    await save({}, choir)
    expect(status(choir, payer)?.status).toBe('paused')
    await save({exemptRoleIds: []}, choir)
    expect(status(choir, payer)?.status).toBe('active')
  })

  it('sell no plan to whoever need not pay', async () => {
    const holdsRole = `communityRoleMembers/${choir}/sample-accompanists/${payer}`
    write({[`${root}/byGroup/${choir}/${payer}`]: null, [holdsRole]: true})
    const plan = {communityId: choir, priceId: 'choir-singer', source: 'user'}
    const refusal = {details: {reason: 'exempt'}}
    const buy = () => test.call(payer, 'stripe-createSubscription', plan)
    await expect(buy()).rejects.toMatchObject(refusal)
    write({[holdsRole]: null})
    await buy()
    write({[holdsRole]: true})
    const change = {communityId: choir, subscriptionId: subscription().id, tierId: 'choir-soloist'}
    await expect(test.call(payer, 'stripe-changeSubscriptionPrice', change)).rejects.toMatchObject(
      refusal,
    )
    expect(payments()).toEqual([1200, 1200])
  })

  it('ask nothing of whoever is spared during their trial, and leave them the rest of it', async () => {
    prepare()
    await save({exemptRoleIds: []})
    const trial = {...status(runners, member)}
    expect(trial.status).toBe('trialing')
    await save({exemptRoleIds: ['sample-captains']})
    expect(status(runners, member)?.status).toBe('paused')
    processDueMemberships(test.world, trialEnd())
    await save({exemptRoleIds: []})
    expect(status(runners, member)).toEqual(trial)
  })

  it('leave whoever chose a plan during their trial a member who has chosen', async () => {
    const holdsRole = `communityRoleMembers/${choir}/sample-accompanists/${payer}`
    write({[`${root}/byGroup/${choir}/${payer}/status`]: 'trialing'})
    write({[holdsRole]: true})
    write({[holdsRole]: null})
    expect(status(choir, payer)?.status).toBe('active')
  })

  it('keep the message’s author until somebody writes another', async () => {
    const message = () => read(`${root}/groupSettings/${choir}/leaderMessage`)
    const supporting = {membershipType: 'supporting'}
    write({[`${root}/groupSettings/${choir}/leaderMessage`]: {authorId: payer, body: 'Sing!'}})
    await save({...supporting, leaderMessage: {authorId: leader, body: 'Sing!'}}, choir)
    expect(message()).toEqual({authorId: payer, body: 'Sing!'})
    await save({...supporting, leaderMessage: {authorId: payer, body: 'Hum!'}}, choir)
    expect(message()).toEqual({authorId: leader, body: 'Hum!'})
  })
})

it('pays for a plan chosen during the trial on the day that was told, or on an admin’s later one', async () => {
  const setEnd = (freeTrialEnd: number) =>
    write({[`${root}/freeTrialOverrides/${choir}/${payer}`]: {freeTrialEnd, freeTrialNumDays: 0}})
  write({[`${root}/byGroup/${choir}/${payer}/status`]: 'trialing'})
  const told = subscription().currentPeriodEndTimestamp
  setEnd(told - DAY)
  expect(subscription().currentPeriodEndTimestamp).toBe(told)
  const end = told + 2 * DAY
  setEnd(end)
  expect(subscription().currentPeriodEndTimestamp).toBe(end)
  expect(status(choir, payer)).toMatchObject({currentPeriodEndTimestamp: end, status: 'active'})
  processDueMemberships(test.world, end)
  expect(payments()).toEqual([1200, 1200])
})

it('leaves no dues behind when somebody supports a group no more', async () => {
  write({[`${root}/groupSettings/${choir}/membershipType`]: 'supporting'})
  await test.call(payer, 'stripe-cancelSubscription', {subscriptionId: subscription().id})
  expect(status(choir, payer)?.status).toBe('canceled_user')
  processDueMemberships(test.world, subscription().currentPeriodEndTimestamp)
  expect([subscription().status, status(choir, payer)]).toEqual(['canceled', null])
})

describe('somebody who comes to an event', () => {
  const comeWith = async (standing: string, changes: Record<string, unknown> = {}) => {
    write({
      'events/v2/rehearsal': {communityId: choir, eventId: 'rehearsal', timestamp: Date.now()},
      [`${root}/membershipStatus/${choir}/${payer}/status`]: standing,
      ...changes,
    })
    const known = test.printed.length
    const checkIn = () =>
      test.call<{isReminded: boolean}>(leader, 'events-checkInAttendee', {
        checkedIn: true,
        eventId: 'rehearsal',
        userId: payer,
      })
    const {isReminded} = await checkIn()
    await checkIn()
    const notices = test.printed.slice(known).filter(line => line.startsWith('Notice'))
    expect(notices).toHaveLength(isReminded ? 1 : 0)
    return notices[0]
  }

  it.each([
    ['past_due', 'membership payment is past due'],
    ['past_due_unpaid', 'membership has ended'],
    ['canceled_unpaid', 'membership has ended'],
    ['trial_expired', 'free trial has ended'],
  ])('hears once what is true of a membership that is %s', async (standing, text) => {
    expect(await comeWith(standing)).toContain(text)
  })

  it('hears nothing of dues that are not asked of them', async () => {
    expect(await comeWith('active')).toBeUndefined()
    const settings = {[`${root}/groupSettings/${choir}/membershipType`]: 'supporting'}
    expect(await comeWith('trial_expired', settings)).toBeUndefined()
    leaveGroup(test.world.database, choir, payer)
    expect(await comeWith('past_due')).toBeUndefined()
  })
})

it('whoever has to pay first hears of no topics that they can’t open', () => {
  write({[`${root}/membershipStatus/${choir}/${payer}/status`]: 'trial_expired'})
  const topic = {name: 'Scores', ownerId: 'sample-neighbour-02', threadId: 't1', userIds: []}
  notifyOfTopic(test.world, choir, topic)
  const isTold = (userId: string) => read(`inbox/notifications/${userId}/thread_t1`) !== null
  expect([leader, payer].map(isTold)).toEqual([true, false])
})

it('a role tells which plans bring it, and how much is for its holders alone', async () => {
  const roleId = 'sample-accompanists'
  write({
    [`${root}/groupSettings/${choir}/membershipPlans/choir-founder/roleIds/${roleId}`]: true,
    [`${root}/groupSettings/${choir}/membershipPlans/choir-soloist/roleIds/${roleId}`]: true,
    'benefits/piano': {communityId: choir, name: 'Piano keys', roleIds: {[roleId]: true}},
    'events/v2/later': {
      communityId: choir,
      roleIds: {[roleId]: true},
      timestamp: Date.now() + DAY,
    },
    'events/v2/over': {communityId: choir, roleIds: {[roleId]: true}, timestamp: 1},
  })
  const query = {communityId: choir, roleId, type: 'roleDetails'}
  expect(await test.call(payer, 'api-fetch', query)).toMatchObject({
    exclusiveAccess: {benefits: ['piano'], events: ['later'], topics: []},
    grantedByMembershipPlans: [{planName: 'Soloist'}],
  })
})
