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

  /** Fills in the provider's page; answers where it sends people on. */
  const agree = async (answer: string, state: string) => {
    const page = `${origin}/express/oauth/authorize?state=${encodeURIComponent(state)}`
    const body = new URLSearchParams({answer, country: 'JP', number: '1234567', type: 'card'})
    const response = await fetch(page, {body, method: 'POST', redirect: 'manual'})
    return response.headers.get('location') ?? ''
  }
  const follow = (address: string) => fetch(address, {redirect: 'manual'})

  it.each([
    ['a browser', 'alpha:sample-runners:secret:web:bWV0YQ==', 'http://app/stripe/oauth/success'],
    ['a phone', 'beta:sample-runners:secret:ios', 'zorvi-beta://stripe/oauth/success'],
  ])('leads back to the app in %s, with the whole state', async (_, state, place) => {
    const response = await follow(await agree('pending', state))
    expect(response.headers.get('location')).toBe(`${place}?state=${encodeURIComponent(state)}`)
    const id = emulators.world.database.read<string>(account)
    expect(emulators.world.database.read(`stripe/accounts/${id}`)).toMatchObject({
      capabilities: {cardPayments: 'pending', transfers: 'pending'},
      country: 'JP',
    })
    // Members read the account, those who lead also the numbers.
    const [shown, held] = ['accounts', 'payoutPlaces'].map(list =>
      JSON.stringify(emulators.world.database.read(`stripe/${list}/${id}`)),
    )
    expect(shown).toContain('jpy')
    expect([shown, held].map(text => text?.includes('4567'))).toEqual([false, true])
  })

  it.each([
    ['who gave up', 'cancel', 'alpha:sample-runners:secret:web', 200, 'No account'],
    ['who was overtaken', 'active', 'alpha:sample-runners:older:web', 403, 'Another leader'],
    ['without a secret', 'active', 'alpha:sample-runners::web', 403, 'expired'],
  ])('links nothing for somebody %s', async (_, answer, state, status, reason) => {
    const response = await follow(await agree(answer, state))
    expect(response.status).toBe(status)
    expect(await response.text()).toContain(reason)
    expect(emulators.world.database.read(account)).toBeNull()
  })

  it.each([
    ['is unmade', (userId: string) => setLeader(emulators.world.database, group, userId, false)],
    ['leaves', (userId: string) => leaveGroup(emulators.world.database, group, userId)],
  ])('links nothing for a leader who %s before the end', async (_, stopLeading) => {
    const {userId} = samplePeople.member
    setLeader(emulators.world.database, group, userId)
    const address = await agree('active', 'alpha:sample-runners:secret:web')
    stopLeading(userId)
    expect((await follow(address)).status).toBe(403)
    expect(emulators.world.database.read(account)).toBeNull()
  })

  it('links an account in one go: a disk that fills up takes no half of it', async () => {
    const {journal} = emulators.world
    const address = await agree('active', 'alpha:sample-runners:secret:web')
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

  it('tells those who lead once whoever linked it no longer does, and pays on', async () => {
    const {database} = emulators.world
    const [leader, other] = [samplePeople.member.userId, samplePeople.leader.userId]
    const readNews = () => database.read(`inbox/notifications/${other}/payouts_${group}`)
    setLeader(database, group, leader)
    database.apply([[['stripe', 'oauth', group], {secret: 'own', timestampCreation: 1}]], leader)
    await follow(await agree('active', 'alpha:sample-runners:own:web'))
    const id = database.read(account)
    expect(readNews()).toBeNull()
    setLeader(database, group, leader, false)
    expect(readNews()).toMatchObject({
      body: expect.stringContaining('still go to'),
      deepLink: expect.stringContaining('/payments/bank'),
    })
    expect(database.read(account)).toBe(id)
    database.write({[`inbox/notifications/${other}/payouts_${group}`]: null})
    setLeader(database, group, leader)
    setLeader(database, group, leader, false)
    expect(readNews()).toBeNull()
  })

  it('tells the others who lead of another bank account, however it came there', async () => {
    const {database} = emulators.world
    const [changer, other] = [samplePeople.member.userId, samplePeople.leader.userId]
    const readNews = (userId: string) =>
      database.read(`inbox/notifications/${userId}/payouts_${group}/body`)
    const link = async (secret: string) => {
      database.apply([[['stripe', 'oauth', group], {secret, timestampCreation: 1}]], changer)
      await follow(await agree('active', `alpha:sample-runners:${secret}:web`))
    }
    const expectNews = () => {
      const changed = expect.stringContaining('has been changed')
      expect([readNews(other), readNews(changer)]).toEqual([changed, null])
      database.write({[`inbox/notifications/${other}/payouts_${group}`]: null})
    }
    joinGroup(database, group, changer)
    setLeader(database, group, changer)
    await link('first')
    const accountId = database.read<string>(account) ?? ''
    const login = `${origin}/express/login/${createLogin(database, {accountId, userId: changer})}`
    const dashboard = new URL((await follow(login)).headers.get('location') ?? '', origin)
    const press = (change: string) =>
      fetch(dashboard, {body: new URLSearchParams({change}), method: 'POST'})
    await press('inactive')
    expect(readNews(other)).toBeNull()
    await press('payout')
    expectNews()

    database.write({[account]: null})
    await link('second')
    expectNews()
    setLeader(database, group, changer, false)
    expect(readNews(other)).toContain('no longer leads')
  })

  it('leads back once more when the first answer got lost, and links nothing twice', async () => {
    const address = await agree('active', 'alpha:sample-runners:secret:web')
    const first = await follow(address)
    const id = emulators.world.database.read(account)
    const second = await follow(address)
    expect(second.headers.get('location')).toBe(first.headers.get('location'))
    expect(emulators.world.database.read(account)).toBe(id)
  })

  it('keeps the account that a group has', async () => {
    emulators.world.database.write({[account]: 'acct_first'})
    const response = await follow(await agree('active', 'alpha:sample-runners:secret:web'))
    expect(response.status).toBe(409)
    expect(emulators.world.database.read(account)).toBe('acct_first')
  })

  it('speaks with the provider’s own client: a code counts once, and so does a login', async () => {
    const connect = (key: string) =>
      new Stripe(key, {
        host: '127.0.0.1',
        maxNetworkRetries: 0,
        port: emulators.ports.functions,
        protocol: 'http',
      })
    const client = connect(emulators.world.providerKey)
    const code = new URL(await agree('active', 'any')).searchParams.get('code') ?? ''
    const exchange = () => client.oauth.token({code, grant_type: 'authorization_code'})
    const {stripe_user_id: id = ''} = await exchange()
    await expect(exchange()).rejects.toThrow('No such code')
    expect(await client.accounts.retrieve(id)).toMatchObject({
      capabilities: {card_payments: 'active'},
      country: 'JP',
    })
    // Members read the account's id; with it alone nobody gets to the payouts.
    await expect(connect('sk_test_guess').accounts.createLoginLink(id)).rejects.toThrow('servers')
    const {url} = await client.accounts.createLoginLink(id)
    const dashboard = (await follow(url)).headers.get('location') ?? ''
    expect(await (await follow(url)).text()).toContain('good for one use')
    // Whoever leads the group no more would still choose where its money goes.
    const {database} = emulators.world
    const {userId} = samplePeople.member
    database.write({[account]: id})
    setLeader(database, group, userId)
    expect((await follow(dashboard)).status).toBe(200)
    setLeader(database, group, userId, false)
    expect((await follow(dashboard)).status).toBe(404)
  })
})

it('opens the dashboard only for those who lead the account’s group', async () => {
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
