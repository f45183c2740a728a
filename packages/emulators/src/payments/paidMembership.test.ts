import {DAY} from '../durations.ts'
import {notifyOfTopic} from '../notifications/notifyOfMembers.ts'
import {leaveGroup, setRepStatus} from '../records/groupMembers.ts'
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

it('accepts a free trial of 36,500 days', async () => {
  const updates = {active: true, freeTrialNumDays: 36_500, membershipType: 'required'}
  await test.call(leader, 'stripe-updatePaidMembershipSettings', {communityId: choir, updates})
  await test.call(visitor, 'members-joinCommunity', {communityId: choir})
  expect(status(choir, visitor)?.status).toBe('trialing')
})

it('refuses a message that is longer than the form allows', async () => {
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

describe('an assigned plan', () => {
  it('charges nothing today, and the new price once with the next period', () => {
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

  it('is announced with its whole price, even if its name is long', () => {
    const name = 'Students under 26 with a valid certificate of enrolment '.repeat(4)
    write({[`${root}/groupSettings/${choir}/membershipPlans/choir-soloist/name`]: name})
    write({[assignment()]: 'choir-soloist'})
    expect(test.printed.at(-1)).toMatch(/: \$30\.50 a month\.$/)
  })

  it('is announced only when the membership launches, even if it is voluntary', () => {
    const garden = `${root}/groupSettings/sample-garden`
    const countNotices = () =>
      test.printed.filter(line => /^Notice.*is ready for you/.test(line)).length
    write({[`${root}/membershipPlanAssignments/sample-garden/sample-neighbour-05`]: 'garden-bed'})
    expect(countNotices()).toBe(0)
    write({[`${garden}/active`]: true, [`${garden}/membershipType`]: 'supporting'})
    write({[`${garden}/freeTrialNumDays`]: 0})
    expect(countNotices()).toBe(1)
  })

  it('can be started early if it is more expensive', async () => {
    write({[assignment()]: 'choir-soloist'})
    const {id: subscriptionId} = subscription()
    const change = {communityId: choir, subscriptionId, tierId: 'choir-soloist'}
    await test.call(payer, 'stripe-changeSubscriptionPrice', change)
    await test.call(payer, 'stripe-changeSubscriptionPrice', change)
    expect(subscription()).toMatchObject({priceId: 'choir-soloist'})
    expect(subscription().nextPeriodPriceId).toBeUndefined()
    expect(payments()).toHaveLength(2)
  })

  it('cancels the scheduled change when the current plan is assigned again', () => {
    write({[assignment()]: 'choir-soloist'})
    write({[assignment()]: 'choir-singer'})
    expect(subscription().nextPeriodPriceId).toBeUndefined()
    expect(read(assignment())).toBeNull()
  })

  it('applies to a canceled membership only after it is restored', async () => {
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
  const requestPlan = (userId: string) =>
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
  const reject = () =>
    test.call(leader, 'stripe-rejectMembershipTierRequest', {communityId: choir, memberId: payer})
  const isMember = (userId: string) => read(`communityMembers/${choir}/${userId}`) !== null

  it.each([
    ['adds a non-member if the group requires approval', 'manual', true],
    ['doesn’t add a non-member if anybody can join', 'automatic', false],
  ])('approving it %s', async (_, newMemberApprovalPolicy, isAdmitted) => {
    write({[`communityProfiles/${choir}/newMemberApprovalPolicy`]: newMemberApprovalPolicy})
    requestPlan(visitor)
    expect(test.printed.at(-1)).toMatch(/Notice to Maya .*Noor .*“Reduced fee”/)
    expect(read(`communityProspects/${choir}/${visitor}/status`)).toBe('pending')
    await approve(visitor)
    expect(test.printed.join()).toMatch(/Notice to Noor .*“Reduced fee” is ready/)
    await approve(visitor)
    expect([isMember(visitor), read(assignment(visitor))]).toEqual([isAdmitted, 'choir-reduced'])
    expect(read(`${root}/membershipPlanRequests/${choir}/${visitor}`)).toBeNull()
    expect(read(`communityProspects/${choir}/${visitor}`)).toBeNull()
  })

  it('can be approved only if it is open, and only by leaders', async () => {
    await expect(approve(visitor)).rejects.toThrow('no open request')
    requestPlan(visitor)
    await expect(approve(visitor, payer)).rejects.toThrow('lead')
  })

  it('can’t be rejected after another leader has approved it', async () => {
    requestPlan(payer)
    await approve(payer)
    await expect(reject()).rejects.toThrow('no open request')
    expect(subscription().nextPeriodPriceId).toBe('choir-reduced')
  })

  const changePlan = (tierId: string) =>
    test.call(payer, 'stripe-changeSubscriptionPrice', {
      communityId: choir,
      subscriptionId: subscription().id,
      tierId,
    })
  const scheduleCheaperPlan = () => {
    write({[`${root}/groupSettings/${choir}/membershipPlans/choir-founder/userVisible`]: true})
    return changePlan('choir-founder')
  }
  const deletePlan = () =>
    test.call(leader, 'stripe-deleteMembershipTier', {communityId: choir, tierId: 'choir-reduced'})

  it.each([
    ['purchase of another plan', () => changePlan('choir-soloist')],
    ['choice of another plan for the next period', scheduleCheaperPlan],
    ['plan', deletePlan],
    ['membership in the group', () => leaveGroup(test.world.database, choir, payer)],
  ])('stays open after a renewal, and ends with the %s', async (_, end) => {
    const request = () => [
      read(`${root}/membershipPlanRequests/${choir}/${payer}`),
      read(`userSettings/${payer}/prospectiveCommunities/${choir}`),
    ]
    requestPlan(payer)
    processDueMemberships(test.world, subscription().currentPeriodEndTimestamp)
    expect([...request(), payments().length]).toEqual(['choir-reduced', true, 2])
    await end()
    expect(request()).toEqual([null, null])
  })

  it('is closed when it is rejected, and the user is notified once', async () => {
    const item = `inbox/notifications/${leader}/planRequest_${choir}_${payer}`
    requestPlan(payer)
    expect(read(item)).not.toBeNull()
    await reject()
    const answer = `inbox/notifications/${payer}/request_${choir}`
    expect(read(`${answer}/body`)).toMatch(/^Your request .*“Reduced.*” was declined\.$/)
    write({[answer]: null})
    await reject()
    expect(read(answer)).toBeNull()
    expect(read(`userSettings/${payer}/prospectiveCommunities/${choir}`)).toBeNull()
    expect(read(`${root}/membershipPlanRequests/${choir}/${payer}`)).toBeNull()
    expect(read(item)).toBeNull()
    // Another leader approves it at the same moment.
    await expect(approve(payer)).rejects.toThrow('no open request')
    expect(subscription().nextPeriodPriceId).toBeUndefined()
  })

  it('is declined when the plan is deleted, but leaders still see a non-member’s join request', async () => {
    const rejected = 'sample-member'
    for (const userId of [payer, rejected, visitor]) requestPlan(userId)
    write({[`communityProspects/${choir}/${rejected}`]: null})
    await deletePlan()
    expect(read(`inbox/notifications/${payer}/request_${choir}/body`)).toMatch(/declined/)
    const joinRequest = (userId: string) =>
      read(`inbox/notifications/${leader}/prospect_${choir}_${userId}`)
    expect(joinRequest(visitor)).not.toBeNull()
    expect(joinRequest(rejected)).toBeNull()
  })

  it('stays in the leaders’ inboxes when a group rep approves only the join request', async () => {
    requestPlan(visitor)
    setRepStatus(test.world.database, choir, payer, 'active')
    const request = {communityId: choir, prospectUserId: visitor}
    await test.call(payer, 'members-approveCommunityProspect', request)
    const item = () => read(`inbox/notifications/${leader}/planRequest_${choir}_${visitor}`)
    expect(item()).not.toBeNull()
    await approve(visitor)
    expect(item()).toBeNull()
  })

  it('is e-mailed to leaders who get no pushes, and its refusal to a user who gets none', async () => {
    const emails = [leader, visitor].map(id => [`userSettings/${id}/email`, `${id}@example.com`])
    write(Object.fromEntries(emails))
    requestPlan(visitor)
    const request = {communityId: choir, memberId: visitor}
    await test.call(leader, 'stripe-rejectMembershipTierRequest', request)
    expect(test.printed.filter(line => line.startsWith('E-mail'))).toEqual([
      expect.stringMatching(/Asks for the membership plan .*\nLantern Street Choir\n/),
      expect.stringContaining('was declined'),
    ])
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

  it('charge nobody before the launch, which starts the free trials of all members once', async () => {
    write({[`${root}/groupSettings/${runners}`]: null})
    write({[`stripe/communityToAccountMap/${runners}`]: null})
    await expect(save({})).rejects.toThrow('no plan')
    write({[`${root}/groupSettings/${runners}/membershipPlans/run`]: plan})
    await expect(save({})).rejects.toThrow('no account')
    prepare()
    await save({active: false})
    expect(read(`communityProfiles/${runners}/membershipPlans`)).toBeNull()

    const before = Date.now()
    // The request is repeated after a lost response.
    await save({exemptRoleIds: []}, runners, 'launch')
    await save({exemptRoleIds: []}, runners, 'launch')
    expect(status(runners, leader)).toBeNull()
    const end = trialEnd()
    expect(end).toBeGreaterThanOrEqual(before + 7 * DAY)
    expect(end).toBeLessThan(before + 7 * DAY + 5000)
    const notices = test.printed.filter(line => /^Notice.*Kenji.*trial lasts until/.test(line))
    expect(notices).toHaveLength(1)
    await save({})
    expect(trialEnd()).toBe(end)
    await expect(save({active: false})).rejects.toThrow('already launched')
    expect(read(`${root}/groupSettings/${runners}/active`)).toBe(true)
  })

  it.each([
    ['a leader adds it after the launch', {exemptRoleIds: [], freeTrialNumDays: 0}],
    ['their exemption ends', {exemptRoleIds: ['sample-captains']}],
  ])('notify members once of their free trial if %s', async (_, before) => {
    prepare()
    await save(before)
    await save({exemptRoleIds: []})
    await save({exemptRoleIds: []})
    const notices = test.printed.filter(line => /^Notice.*Kenji.*trial lasts until/.test(line))
    expect(notices).toHaveLength(1)
  })

  it('start new trials only when a voluntary membership becomes required', async () => {
    prepare()
    await save({membershipType: 'supporting'})
    expect(status(runners, member)).toBeNull()
    write({[`communityProfiles/${runners}/membershipLaunchedAt`]: Date.now() - 90 * DAY})
    await save({})
    const end = trialEnd()
    expect(Math.round((end - Date.now()) / DAY)).toBe(7)
    await save({})
    expect(trialEnd()).toBe(end)
    // A voluntary membership requires no payment.
    await save({membershipType: 'supporting'})
    expect(status(runners, member)).toBeNull()
  })

  it('exempt the members of exempt roles until the roles are no longer exempt', async () => {
    const roleId = 'sample-accompanists'
    write({[`communityRoleMembers/${choir}/${roleId}/${payer}`]: true})
    expect(status(choir, payer)?.status).toBe('paused')
    processDueMemberships(test.world, subscription().currentPeriodEndTimestamp + DAY)
    expect(payments()).toEqual([1200])
    // Saving without `exemptRoleIds` doesn't change the exempt roles.
    await save({}, choir)
    expect(status(choir, payer)?.status).toBe('paused')
    await save({exemptRoleIds: []}, choir)
    expect(status(choir, payer)?.status).toBe('active')
  })

  it('refuse purchases by exempt users', async () => {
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

  it('pause a trial during an exemption', async () => {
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

  it('keep the status of a plan chosen during the trial after an exemption', async () => {
    const holdsRole = `communityRoleMembers/${choir}/sample-accompanists/${payer}`
    write({[`${root}/byGroup/${choir}/${payer}/status`]: 'trialing'})
    write({[holdsRole]: true})
    write({[holdsRole]: null})
    expect(status(choir, payer)?.status).toBe('active')
  })

  it('keep the author of the message until its text changes', async () => {
    const message = () => read(`${root}/groupSettings/${choir}/leaderMessage`)
    const supporting = {membershipType: 'supporting'}
    write({[`${root}/groupSettings/${choir}/leaderMessage`]: {authorId: payer, body: 'Sing!'}})
    await save({...supporting, leaderMessage: {authorId: leader, body: 'Sing!'}}, choir)
    expect(message()).toEqual({authorId: payer, body: 'Sing!'})
    await save({...supporting, leaderMessage: {authorId: payer, body: 'Hum!'}}, choir)
    expect(message()).toEqual({authorId: leader, body: 'Hum!'})
  })
})

it('charges a plan chosen during the trial on the agreed day, or on a later one set by an admin', async () => {
  const setEnd = (freeTrialEnd: number) =>
    write({[`${root}/freeTrialOverrides/${choir}/${payer}`]: {freeTrialEnd, freeTrialNumDays: 0}})
  write({[`${root}/byGroup/${choir}/${payer}/status`]: 'trialing'})
  const agreedDay = subscription().currentPeriodEndTimestamp
  setEnd(agreedDay - DAY)
  expect(subscription().currentPeriodEndTimestamp).toBe(agreedDay)
  const end = agreedDay + 2 * DAY
  setEnd(end)
  expect(subscription().currentPeriodEndTimestamp).toBe(end)
  expect(status(choir, payer)).toMatchObject({currentPeriodEndTimestamp: end, status: 'active'})
  processDueMemberships(test.world, end)
  expect(payments()).toEqual([1200, 1200])
})

it('leaves no membership status after a voluntary membership ends', async () => {
  write({[`${root}/groupSettings/${choir}/membershipType`]: 'supporting'})
  await test.call(payer, 'stripe-cancelSubscription', {subscriptionId: subscription().id})
  expect(status(choir, payer)?.status).toBe('canceled_user')
  processDueMemberships(test.world, subscription().currentPeriodEndTimestamp)
  expect([subscription().status, status(choir, payer)]).toEqual(['canceled', null])
})

it('notifies a member who canceled a voluntary membership if it becomes required', async () => {
  const setType = (type: string) => write({[`${root}/groupSettings/${choir}/membershipType`]: type})
  const readNotice = () => read(`inbox/notifications/${payer}/membership_${choir}/body`)
  setType('supporting')
  await test.call(payer, 'stripe-cancelSubscription', {subscriptionId: subscription().id})
  setType('required')
  expect(readNotice()).toMatch(/now asks its members for a paid membership/)
  setType('supporting')
  expect(readNotice()).toBeNull()
})

describe('a member who checks in to an event', () => {
  const checkInWithStatus = async (status: string, changes: Record<string, unknown> = {}) => {
    write({
      'events/v2/rehearsal': {communityId: choir, eventId: 'rehearsal', timestamp: Date.now()},
      [`${root}/membershipStatus/${choir}/${payer}/status`]: status,
      ...changes,
    })
    const printedBefore = test.printed.length
    const checkIn = () =>
      test.call<{isReminded: boolean}>(leader, 'events-checkInAttendee', {
        checkedIn: true,
        eventId: 'rehearsal',
        userId: payer,
      })
    const {isReminded} = await checkIn()
    await checkIn()
    const notices = test.printed.slice(printedBefore).filter(line => line.startsWith('Notice'))
    expect(notices).toHaveLength(isReminded ? 1 : 0)
    return notices[0]
  }

  it.each([
    ['past_due', 'membership payment is past due'],
    ['past_due_unpaid', 'membership has ended'],
    ['canceled_unpaid', 'membership has ended'],
    ['trial_expired', 'free trial has ended'],
  ])('is notified once of the membership status %s', async (status, text) => {
    expect(await checkInWithStatus(status)).toContain(text)
  })

  it('isn’t notified if they owe nothing', async () => {
    expect(await checkInWithStatus('active')).toBeUndefined()
    const settings = {[`${root}/groupSettings/${choir}/membershipType`]: 'supporting'}
    expect(await checkInWithStatus('trial_expired', settings)).toBeUndefined()
    leaveGroup(test.world.database, choir, payer)
    expect(await checkInWithStatus('past_due')).toBeUndefined()
  })
})

it('doesn’t notify members of topics that they can’t open until they pay', () => {
  write({[`${root}/membershipStatus/${choir}/${payer}/status`]: 'trial_expired'})
  const topic = {name: 'Scores', ownerId: 'sample-neighbour-02', threadId: 't1', userIds: []}
  notifyOfTopic(test.world, choir, topic)
  const isNotified = (userId: string) => read(`inbox/notifications/${userId}/thread_t1`) !== null
  expect([leader, payer].map(isNotified)).toEqual([true, false])
})

it('returns the plans that grant a role, and the content that is exclusive to it', async () => {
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
