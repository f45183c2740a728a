import Stripe from 'stripe'
import {NotPersistedError} from '../persistence/Journal.ts'
import {joinGroup, leaveGroup, setLeader} from '../records/groupMembers.ts'
import {startEmulators} from '../startEmulators.ts'
import {openTestWorld} from '../testWorld.ts'
import {samplePeople} from '../samples/samplePeople.ts'
import {createLogin, findSession, startSession} from './provider/connect.ts'

const group = 'sample-runners'
const account = 'stripe/communityToAccountMap/sample-runners'

describe('linking an account', () => {
  let emulators: Awaited<ReturnType<typeof startEmulators>>
  let origin = ''
  beforeAll(async () => {
    emulators = await startEmulators({portOffset: 'any'})
    origin = `http://127.0.0.1:${emulators.ports.functions}`
    emulators.world.pageOrigin = 'http://app'
  })
  beforeEach(() =>
    emulators.world.database.write({
      [account]: null,
      [`payoutLinks/${group}`]: null,
      [`stripe/oauth/${group}`]: {secret: 'secret', timestampCreation: 1},
    }),
  )
  afterAll(() => emulators.stop())

  /** Submits the provider's OAuth page, and returns the URL of its redirect. */
  const submitOAuthPage = async (answer: string, state: string) => {
    const page = `${origin}/express/oauth/authorize?state=${encodeURIComponent(state)}`
    const body = new URLSearchParams({answer, country: 'JP', number: '1234567', type: 'card'})
    const response = await fetch(page, {body, method: 'POST', redirect: 'manual'})
    return response.headers.get('location') ?? ''
  }
  const follow = (address: string) => fetch(address, {redirect: 'manual'})

  it.each([
    ['a browser', 'alpha:sample-runners:secret:web:bWV0YQ==', 'http://app/stripe/oauth/success'],
    ['a phone', 'beta:sample-runners:secret:ios', 'zorvi-beta://stripe/oauth/success'],
  ])('returns to the app in %s with the complete state', async (_, state, place) => {
    const response = await follow(await submitOAuthPage('pending', state))
    expect(response.headers.get('location')).toBe(`${place}?state=${encodeURIComponent(state)}`)
    const id = emulators.world.database.read<string>(account)
    expect(emulators.world.database.read(`stripe/accounts/${id}`)).toMatchObject({
      capabilities: {cardPayments: 'pending', transfers: 'pending'},
      country: 'JP',
    })
    // Members can read the account, and only leaders the bank details.
    const [shown, stored] = ['accounts', 'payoutPlaces'].map(list =>
      JSON.stringify(emulators.world.database.read(`stripe/${list}/${id}`)),
    )
    expect(shown).toContain('jpy')
    expect([shown, stored].map(text => text?.includes('4567'))).toEqual([false, true])
  })

  it.each([
    ['who canceled', 'cancel', 'alpha:sample-runners:secret:web', 200, 'No account'],
    [
      'if another leader started later',
      'active',
      'alpha:sample-runners:older:web',
      403,
      'Another leader',
    ],
    ['without a secret', 'active', 'alpha:sample-runners::web', 403, 'expired'],
  ])('links no account for a user %s', async (_, answer, state, status, reason) => {
    const response = await follow(await submitOAuthPage(answer, state))
    expect(response.status).toBe(status)
    expect(await response.text()).toContain(reason)
    expect(emulators.world.database.read(account)).toBeNull()
  })

  it.each([
    [
      'loses the role',
      (userId: string) => setLeader(emulators.world.database, group, userId, false),
    ],
    ['leaves', (userId: string) => leaveGroup(emulators.world.database, group, userId)],
  ])('links no account for a leader who %s before completing it', async (_, stopLeading) => {
    const {userId} = samplePeople.member
    setLeader(emulators.world.database, group, userId)
    const address = await submitOAuthPage('active', 'alpha:sample-runners:secret:web')
    stopLeading(userId)
    expect((await follow(address)).status).toBe(403)
    expect(emulators.world.database.read(account)).toBeNull()
  })

  it('stores a linked account in one write, so that a full disk can’t leave it incomplete', async () => {
    const {journal} = emulators.world
    const address = await submitOAuthPage('active', 'alpha:sample-runners:secret:web')
    const keep = jest.fn().mockImplementationOnce(() => undefined)
    journal.persistWith(
      keep.mockImplementation(() => {
        throw new NotPersistedError()
      }),
    )
    const {status} = await follow(address)
    journal.persistWith(null)
    expect(status).toBe(302)
  })

  it('notifies the leaders once when the leader who linked it stops leading, and continues payouts', async () => {
    const {database} = emulators.world
    const [leader, other] = [samplePeople.member.userId, samplePeople.leader.userId]
    const readNotice = () => database.read(`inbox/notifications/${other}/payouts_${group}`)
    setLeader(database, group, leader)
    database.apply([[['stripe', 'oauth', group], {secret: 'own', timestampCreation: 1}]], leader)
    await follow(await submitOAuthPage('active', 'alpha:sample-runners:own:web'))
    const id = database.read(account)
    expect(readNotice()).toBeNull()
    setLeader(database, group, leader, false)
    expect(readNotice()).toMatchObject({
      body: expect.stringContaining('still go to'),
      deepLink: expect.stringContaining('/payments/bank'),
    })
    expect(database.read(account)).toBe(id)
    database.write({[`inbox/notifications/${other}/payouts_${group}`]: null})
    setLeader(database, group, leader)
    setLeader(database, group, leader, false)
    expect(readNotice()).toBeNull()
  })

  it('notifies the other leaders when the bank account changes, whether in the dashboard or by linking', async () => {
    const {database} = emulators.world
    const [changer, other] = [samplePeople.member.userId, samplePeople.leader.userId]
    const readNotice = (userId: string) =>
      database.read(`inbox/notifications/${userId}/payouts_${group}/body`)
    const link = async (secret: string) => {
      database.apply([[['stripe', 'oauth', group], {secret, timestampCreation: 1}]], changer)
      await follow(await submitOAuthPage('active', `alpha:sample-runners:${secret}:web`))
    }
    const expectNotice = () => {
      const changed = expect.stringContaining('has been changed')
      expect([readNotice(other), readNotice(changer)]).toEqual([changed, null])
      database.write({[`inbox/notifications/${other}/payouts_${group}`]: null})
    }
    joinGroup(database, group, changer)
    setLeader(database, group, changer)
    await link('first')
    const accountId = database.read<string>(account) ?? ''
    const login = `${origin}/express/login/${createLogin(database, {accountId, userId: changer})}`
    const dashboard = new URL((await follow(login)).headers.get('location') ?? '', origin)
    const submitChange = (change: string) =>
      fetch(dashboard, {body: new URLSearchParams({change}), method: 'POST'})
    await submitChange('inactive')
    expect(readNotice(other)).toBeNull()
    await submitChange('payout')
    expectNotice()

    database.write({[account]: null})
    await link('second')
    expectNotice()
    setLeader(database, group, changer, false)
    expect(readNotice(other)).toContain('no longer leads')
  })

  it('returns to the app again after a lost response, without linking twice', async () => {
    const address = await submitOAuthPage('active', 'alpha:sample-runners:secret:web')
    const first = await follow(address)
    const id = emulators.world.database.read(account)
    const second = await follow(address)
    expect(second.headers.get('location')).toBe(first.headers.get('location'))
    expect(emulators.world.database.read(account)).toBe(id)
  })

  it('doesn’t replace a linked account', async () => {
    emulators.world.database.write({[account]: 'acct_first'})
    const response = await follow(
      await submitOAuthPage('active', 'alpha:sample-runners:secret:web'),
    )
    expect(response.status).toBe(409)
    expect(emulators.world.database.read(account)).toBe('acct_first')
  })

  it('works with Stripe’s client library, and accepts OAuth codes and login links only once', async () => {
    const connect = (key: string) =>
      new Stripe(key, {
        host: '127.0.0.1',
        maxNetworkRetries: 0,
        port: emulators.ports.functions,
        protocol: 'http',
      })
    const client = connect(emulators.world.providerKey)
    const code = new URL(await submitOAuthPage('active', 'any')).searchParams.get('code') ?? ''
    const exchange = () => client.oauth.token({code, grant_type: 'authorization_code'})
    const {stripe_user_id: id = ''} = await exchange()
    await expect(exchange()).rejects.toThrow('No such code')
    expect(await client.accounts.retrieve(id)).toMatchObject({
      capabilities: {card_payments: 'active'},
      country: 'JP',
    })
    // Members can read the account's id, which doesn't give access to its payouts.
    await expect(connect('sk_test_guess').accounts.createLoginLink(id)).rejects.toThrow('servers')
    const {url} = await client.accounts.createLoginLink(id)
    const dashboard = (await follow(url)).headers.get('location') ?? ''
    expect(await (await follow(url)).text()).toContain('good for one use')
    // Former leaders lose access to the dashboard, where they could change the payouts.
    const {database} = emulators.world
    const {userId} = samplePeople.member
    database.write({[account]: id})
    setLeader(database, group, userId)
    expect((await follow(dashboard)).status).toBe(200)
    setLeader(database, group, userId, false)
    expect((await follow(dashboard)).status).toBe(404)
  })
})

it('opens the dashboard only for leaders of the account’s group', async () => {
  const {call, world} = openTestWorld()
  const open = (userId: string) =>
    call<string>(userId, 'stripe-accountDashboardLink', {accountId: 'acct_sample-choir'})
  await expect(open(samplePeople.supporter.userId)).rejects.toMatchObject({
    code: 'permission-denied',
  })
  const {userId} = samplePeople.leader
  const login = (await open(userId)).split('/express/login/')[1] ?? ''
  const session = startSession(world.database, login) ?? ''
  expect(findSession(world.database, session)?.userId).toBe(userId)
})
