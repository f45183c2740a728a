import {leaveGroup} from '../records/groupMembers.ts'
import {openTestWorld} from '../testWorld.ts'
import {samplePeople} from '../samples/samplePeople.ts'
import type {GroupPaymentSettings, Plan} from './paymentRecords.ts'

const leader = samplePeople.leader.userId
const choir = {communityId: 'sample-choir'}
const runners = {communityId: 'sample-runners'}

let world: ReturnType<typeof openTestWorld>
beforeEach(() => {
  world = openTestWorld()
})

const call = (name: string, data: object, userId: string = leader) => world.call(userId, name, data)
const read = <T>(path: string) => world.world.database.read<T>(path)
const write = (changes: Record<string, unknown>) => world.world.database.write(changes)
const settingsPath = 'stripe/subscriptions/groupSettings/sample-choir'
const settingsOf = ({communityId}: {communityId: string}) =>
  read<GroupPaymentSettings>(`stripe/subscriptions/groupSettings/${communityId}`)
const plansOf = (group: {communityId: string}) => settingsOf(group)?.membershipPlans ?? {}
const primaryOf = (group: {communityId: string}) =>
  Object.values(plansOf(group)).flatMap(({id, primary}) => (primary ? id : []))

const plan = (fields: object = {}) => ({
  amountInCents: 900,
  currency: 'usd',
  description: '',
  initiationFeeInCents: 0,
  interval: 'month',
  intervalCount: 1,
  label: 'Guest',
  requiresApproval: false,
  roleIds: [],
  userVisible: true,
  ...fields,
})
const create = (fields: object = {}, others: object = choir) =>
  call('api-create', {plan: plan(fields), type: 'membershipPlan', ...others}) as Promise<string>
const update = (planId: string, updates: object) =>
  call('api-update', {...choir, planId, type: 'membershipPlan', updates})
const remove = (tierId: string) => call('stripe-deleteMembershipTier', {...choir, tierId})

it('creates an unpublished draft of the paid membership with the first plan', async () => {
  const currency = {communityProfile: {presentmentCurrency: 'jpy'}}
  await call('community-updateCommunityProfile', {...runners, ...currency})
  const hidden = await create({currency: 'jpy', userVisible: false}, runners)
  expect(primaryOf(runners)).toEqual([])
  const id = await create({amountInCents: 1500, currency: 'jpy'}, runners)
  expect(settingsOf(runners)).toMatchObject({active: false, status: 'draft'})
  expect(Object.keys(plansOf(runners))).toEqual([hidden, id])
  expect(primaryOf(runners)).toEqual([id])
  expect(read<Plan>(`stripe/subscriptions/membershipPlans/${id}`)).toMatchObject({
    active: true,
    name: 'Guest',
    price: {amountInCents: 1500, currency: 'jpy', interval: 'month', intervalCount: 1},
  })
  expect(read(`communityProfiles/${runners.communityId}/membershipPlans`)).toBeNull()
})

it('creates one plan when a request is repeated after a lost response', async () => {
  const count = Object.keys(plansOf(choir)).length
  const ids = [
    await create({}, {...choir, requestId: 'once'}),
    await create({}, {...choir, requestId: 'once'}),
  ]
  expect(ids[0]).toBe(ids[1])
  expect(Object.keys(plansOf(choir))).toHaveLength(count + 1)
  expect(read(`communityProfiles/sample-choir/membershipPlans/${ids[0]}/name`)).toBe('Guest')
})

it('applies the changes of a repeated request, except to a price that a user has agreed to', async () => {
  const again = {...choir, requestId: 'changed'}
  const planId = await create({}, again)
  expect(await create({amountInCents: 1200, label: 'Friend'}, again)).toBe(planId)
  const price = {amountInCents: 1200}
  expect(plansOf(choir)[planId]).toMatchObject({name: 'Friend', price})
  const assigned = `stripe/subscriptions/membershipPlanAssignments/${choir.communityId}`
  write({[`${assigned}/sample-supporter`]: planId})
  await expect(create({}, again)).rejects.toThrow('price')
  expect(plansOf(choir)[planId]).toMatchObject({price})
  // A canceled subscription can still be restored.
  write({
    [`${assigned}/sample-supporter`]: null,
    [`stripe/subscriptions/byGroup/${choir.communityId}/sample-supporter`]: {
      cancelAtPeriodEnd: true,
      priceId: planId,
      status: 'active',
    },
  })
  await expect(create({}, again)).rejects.toThrow('price')
})

it.each([
  ['a price in another currency', {currency: 'jpy'}, 'currency'],
  ['a price below the minimum', {amountInCents: 299}, 'below the minimum'],
  ['a price above the maximum', {amountInCents: 500_001}, 'above the maximum'],
  ['a fee above the maximum', {initiationFeeInCents: 500_001}, 'above the maximum'],
  ['a description that is longer than the form allows', {description: 'S'.repeat(151)}, 'too long'],
  ['a price that is no number', {amountInCents: null}, 'amountInCents'],
  ['a negative fee', {initiationFeeInCents: -100}, 'initiationFeeInCents'],
  ['an unknown interval', {intervalCount: 2}, 'interval'],
  ['a plan without a name', {label: ''}, 'name'],
])('refuses %s', (_, fields, reason) => expect(create(fields)).rejects.toThrow(reason))

it('doesn’t let members create or change plans', async () => {
  const asMember = (name: string, data: object) =>
    expect(call(name, {...choir, ...data}, samplePeople.supporter.userId)).rejects.toMatchObject({
      code: 'permission-denied',
    })
  await asMember('api-create', {plan: plan(), type: 'membershipPlan'})
  await asMember('api-update', {planId: 'choir-singer', type: 'membershipPlan', updates: {}})
  await asMember('stripe-deleteMembershipTier', {tierId: 'choir-founder'})
})

it('doesn’t change the price of a plan in an update', async () => {
  const {price} = plansOf(choir)['choir-soloist']!
  await update('choir-soloist', plan({currency: 'jpy', initiationFeeInCents: 1250, label: 'Solo'}))
  expect(plansOf(choir)['choir-soloist']).toMatchObject({
    firstIntervalAdjustment: {amountInCents: 1250},
    name: 'Solo',
    price,
  })
})

it('updates the roles of subscribers when the roles of their plan change', async () => {
  const role = (name: string) =>
    call('api-create', {...choir, name, type: 'role', userIds: []}) as Promise<string>
  const [first, second] = [await role('Alto'), await role('Tenor')]
  const {userId} = samplePeople.supporter
  const holds = (roleId: string) => read(`communityRoleMembers/sample-choir/${roleId}/${userId}`)
  await update('choir-singer', {roleIds: [first]})
  expect(holds(first)).toBe(true)
  await update('choir-singer', {roleIds: [second]})
  expect([holds(first), holds(second)]).toEqual([null, true])
})

it('neither grants nor removes admin roles through a plan', async () => {
  const {userId} = samplePeople.supporter
  const roles = read<Record<string, {roleType: string}>>('communityRoles/sample-choir') ?? {}
  const adminId = Object.keys(roles).find(id => roles[id]?.roleType === 'admin') ?? ''
  const holds = () => read(`communityRoleMembers/sample-choir/${adminId}/${userId}`)
  await update('choir-singer', {roleIds: [adminId]})
  expect(plansOf(choir)['choir-singer']?.roleIds ?? {}).toEqual({})
  expect(holds()).toBeNull()

  const grant = {[`communityRoleMembers/sample-choir/${adminId}/${userId}`]: true}
  write({...grant, [`${settingsPath}/membershipPlans/choir-singer/roleIds/${adminId}`]: true})
  await update('choir-singer', {roleIds: []})
  expect(holds()).toBe(true)
})

it('has one primary plan, which changes when it is hidden', async () => {
  await call('stripe-updateMembershipTier', {
    ...choir,
    tierId: 'choir-soloist',
    updates: {primary: true},
  })
  expect(primaryOf(choir)).toEqual(['choir-soloist'])
  await update('choir-soloist', {userVisible: false})
  expect(primaryOf(choir)).toEqual(['choir-singer'])
})

it('deletes a plan only if nobody will renew it, and keeps its record', async () => {
  const {userId} = samplePeople.supporter
  const subscription = `stripe/subscriptions/byGroup/sample-choir/${userId}`
  const assigned = `stripe/subscriptions/membershipPlanAssignments/sample-choir`
  await expect(remove('choir-singer')).rejects.toMatchObject({code: 'failed-precondition'})

  write({[`${subscription}/nextPeriodPriceId`]: 'choir-founder'})
  await expect(remove('choir-founder')).rejects.toMatchObject({code: 'failed-precondition'})
  write({[`${subscription}/nextPeriodPriceId`]: null, [`${assigned}/${userId}`]: 'choir-founder'})
  await expect(remove('choir-founder')).rejects.toMatchObject({code: 'failed-precondition'})

  leaveGroup(world.world.database, 'sample-choir', userId)
  await remove('choir-founder')
  expect(plansOf(choir)['choir-founder']).toMatchObject({active: false, name: 'Founder'})
  expect(read(`${assigned}/${userId}`)).toBeNull()
  // Another admin hasn't seen the deletion yet.
  write({[`${assigned}/${userId}`]: 'choir-founder'})
  expect(read(`${assigned}/${userId}`)).toBeNull()
  expect(await remove('choir-founder')).toBeNull()
  await expect(update('choir-founder', {label: 'New'})).rejects.toMatchObject({code: 'not-found'})
})

it('keeps at least one visible plan while a membership is required', async () => {
  await update('choir-reduced', {userVisible: false})
  await update('choir-soloist', {userVisible: false})
  await expect(update('choir-singer', {userVisible: false})).rejects.toThrow('no other plan')
  write({'stripe/subscriptions/byGroup/sample-choir': null})
  await expect(remove('choir-singer')).rejects.toThrow('no other plan')
  write({[`${settingsPath}/membershipType`]: 'supporting'})
  await remove('choir-singer')
})

it('doesn’t let a group change its currency', async () => {
  const choose = (presentmentCurrency: string) =>
    call('community-updateCommunityProfile', {...runners, communityProfile: {presentmentCurrency}})
  await expect(choose('xyz')).rejects.toMatchObject({code: 'failed-precondition'})
  await choose('jpy')
  await choose('jpy')
  await expect(choose('usd')).rejects.toMatchObject({code: 'failed-precondition'})
})
