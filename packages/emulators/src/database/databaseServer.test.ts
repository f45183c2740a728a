import {once} from 'node:events'
import {
  endAt,
  endBefore,
  equalTo,
  get,
  goOffline,
  increment,
  limitToFirst,
  limitToLast,
  onDisconnect,
  orderByChild,
  orderByKey,
  query,
  ref,
  runTransaction,
  serverTimestamp,
  set,
  startAfter,
  startAt,
  update,
} from 'firebase/database'
import type {QueryConstraint} from 'firebase/database'
import {WebSocket} from 'ws'
import {NotPersistedError} from '../persistence/Journal.ts'
import {emulators, listenTo, post, signInAs, withBackEnd} from '../testBackEnd.ts'
import type {Client} from '../testBackEnd.ts'
import {samplePeople} from '../samples/samplePeople.ts'

withBackEnd()

const {leader, member} = samplePeople
const runners = 'sample-runners'
const garden = 'sample-garden'

describe('database', () => {
  const settings = `userSettings/${member.userId}`
  const counters = `userImpressions/${member.userId}`

  it('rejects writes while they can’t be stored, and accepts them afterwards', async () => {
    const {database} = await signInAs(member.userId)
    const bio = listenTo(database, `${settings}/bio`)
    await bio.until(() => bio.values.length === 1)
    const [former] = bio.values
    const {journal} = emulators.world
    journal.persistWith(() => {
      throw new NotPersistedError()
    })
    const write = () => set(ref(database, `${settings}/bio`), 'Hello')
    await expect(write()).rejects.toMatchObject({code: 'UNAVAILABLE'})
    expect(bio.values.at(-1)).toBe(former)
    const signUp = () => post('/identitytoolkit.googleapis.com/v1/accounts:signUp', '{}')
    expect(await signUp()).toMatchObject({body: {error: {message: 'UNAVAILABLE'}}, status: 503})
    journal.persistWith(null)
    await write()
    expect(bio.values.at(-1)).toBe('Hello')
    expect((await signUp()).status).toBe(200)
  })

  it('repeats a transaction when the value has changed', async () => {
    const [first, second] = [await signInAs(member.userId), await signInAs(member.userId)]
    await set(ref(first.database, counters), {kept: 1, raised: 5})
    const raise = ({database}: Client) =>
      runTransaction(ref(database, counters), (value: {raised: number} | null) => ({
        ...value,
        raised: (value?.raised ?? 0) + 1,
      }))
    await Promise.all([raise(first), raise(second), raise(first)])
    expect((await get(ref(second.database, counters))).val()).toEqual({kept: 1, raised: 8})
  })

  it('sends the writer its value once, and resolves timestamps and increments', async () => {
    const {database} = await signInAs(member.userId)
    const listener = listenTo(database, `${counters}/Home`)
    await listener.until(() => listener.values.length === 1)
    await update(ref(database, `${counters}/Home`), {count: increment(1), lastTimestamp: 5})
    await update(ref(database, `${counters}/Home`), {count: increment(2), lastTimestamp: 6})
    expect(listener.values).toEqual([
      null,
      {count: 1, lastTimestamp: 5},
      {count: 3, lastTimestamp: 6},
    ])
    await set(ref(database, `${counters}/time`), serverTimestamp())
    const time = (await get(ref(database, `${counters}/time`))).val()
    expect(Math.abs(time - Date.now())).toBeLessThan(5000)
  })

  it.each<[string, QueryConstraint[], string[]]>([
    ['from a value', [orderByChild('at'), startAt(20)], ['b', 'c', 'd']],
    ['up to a value', [orderByChild('at'), endAt(20)], ['a', 'b', 'none']],
    ['without the value', [orderByChild('at'), equalTo(null)], ['none']],
    ['after a value', [orderByChild('at'), startAfter(20)], ['c', 'd']],
    ['before a value', [orderByChild('at'), endBefore(20)], ['a', 'none']],
    ['the last two', [orderByChild('at'), limitToLast(2)], ['c', 'd']],
    ['the last of a range', [orderByChild('at'), endAt(30), limitToLast(1)], ['c']],
    ['the first by key', [orderByKey(), limitToFirst(2)], ['a', 'b']],
    ['after a key', [orderByKey(), startAfter('c')], ['d', 'none']],
    ['up to a text, without an order', [endAt('b')], ['a', 'b', 'c', 'd', 'none']],
  ])('finds children %s', async (_, constraints, expected) => {
    const {database} = await signInAs(member.userId)
    const rows = {a: {at: 10}, b: {at: 20}, c: {at: 30}, d: {at: 'text'}, none: {n: 1}}
    await set(ref(database, counters), rows)
    const found = await get(query(ref(database, counters), ...constraints))
    expect(Object.keys(found.val()).sort()).toEqual(expected)
  })

  it('updates the results of a limited query', async () => {
    const [{database}, other] = [await signInAs(member.userId), await signInAs(member.userId)]
    await set(ref(other.database, counters), {a: {at: 1}, b: {at: 2}})
    const listener = listenTo(database, counters, orderByChild('at'), limitToLast(2))
    await listener.until(() => listener.values.length === 1)
    await set(ref(other.database, `${counters}/c`), {at: 3})
    await listener.until(() => listener.values.length === 2)
    expect(listener.values[1]).toEqual({b: {at: 2}, c: {at: 3}})
    await set(ref(other.database, `${counters}/c`), null)
    await listener.until(() => listener.values.length === 3)
    expect(listener.values[2]).toEqual({a: {at: 1}, b: {at: 2}})
  })

  it('rejects a listener without access, cancels one that loses access, and accepts it again', async () => {
    const {database} = await signInAs(member.userId)
    const stranger = listenTo(database, `userSettings/${leader.userId}`)
    await stranger.until(() => stranger.errors.length === 1)
    expect(stranger).toMatchObject({errors: ['PERMISSION_DENIED'], values: []})

    const own = listenTo(database, settings)
    await own.until(() => own.values.length === 1)
    await post('/test/deny', {paths: ['userSettings']})
    await own.until(() => own.errors.length === 1)
    await post('/test/deny', {paths: []})
    const again = listenTo(database, settings)
    await again.until(() => again.values.length === 1)
    expect(again.values[0]).toMatchObject({firstName: member.firstName})
  })

  it('runs onDisconnect writes', async () => {
    const [leaving, staying] = [await signInAs(member.userId), await signInAs(member.userId)]
    await onDisconnect(ref(leaving.database, `${counters}/left`)).set(true)
    const listener = listenTo(staying.database, `${counters}/left`)
    await listener.until(() => listener.values.length === 1)
    goOffline(leaving.database)
    await listener.until(() => listener.values.length === 2)
    expect(listener.values).toEqual([null, true])
  })

  /** Sends requests that the Firebase client doesn't, signed in or not. Returns the last one's status. */
  const sendRaw = async (requests: object[], userId?: string) => {
    const socket = new WebSocket(`ws://127.0.0.1:${emulators.ports.database}/.ws?v=5`)
    await once(socket, 'open')
    const token = userId && (await (await signInAs(userId)).auth.currentUser?.getIdToken())
    const all = token ? [{a: 'auth', b: {cred: token}}, ...requests] : requests
    const answered = Promise.withResolvers<string>()
    socket.on('message', data => {
      const {d} = JSON.parse(String(data))
      if (d.r === all.length) answered.resolve(d.b.s)
    })
    for (const [index, d] of all.entries()) {
      socket.send(JSON.stringify({d: {...d, r: index + 1}, t: 'd'}))
    }
    return answered.promise
  }

  it('checks access by the value that is stored, not by its ".value" wrapper', async () => {
    const own = {communityId: garden, deeplink: `/g/${garden}`, owner: {userId: leader.userId}}
    const forged = {...own, owner: {userId: member.userId}, type: 'role'}
    const write = (d: object) =>
      sendRaw([{a: 'p', b: {d, p: 'invites/personal/i1'}}], leader.userId)
    expect(await write({...own, '.value': forged})).toBe('permission_denied')
    const owner = {...own.owner, '.value': forged.owner}
    expect(await write({...own, owner})).toBe('permission_denied')
    expect(await write({...own, '.priority': 1})).toBe('ok')
  })

  it('rejects an invalid query, which would fail with every later write', async () => {
    const broken = {p: `communityProfiles/${runners}`, q: {i: 5, l: 1}, t: 1}
    expect(await sendRaw([{a: 'q', b: broken}])).toBe('invalid_argument')
    const {database} = await signInAs(leader.userId)
    await set(ref(database, `communityProfiles/${runners}/description`), 'We run')
  })

  it('limits the onDisconnect writes of a client', async () => {
    const writes = Array.from({length: 101}, (_, index) => ({
      a: 'o',
      b: {d: 1, p: `${counters}/x${index}`},
    }))
    expect(await sendRaw(writes, member.userId)).toBe('invalid_argument')
  })

  it('stores "__proto__" like any other key', async () => {
    const {database} = await signInAs(member.userId)
    await set(ref(database, `${counters}/__proto__/polluted`), true)
    expect(emulators.world.database.read(`${counters}/__proto__/polluted`)).toBe(true)
    expect({}).not.toHaveProperty('polluted')
  })
})
