import {spawn} from 'node:child_process'
import {once} from 'node:events'
import {mkdtempSync, rmSync} from 'node:fs'
import {request} from 'node:http'
import {tmpdir} from 'node:os'
import {join} from 'node:path'
import {deleteApp, initializeApp, setLogLevel} from 'firebase/app'
import type {FirebaseApp} from 'firebase/app'
import {
  connectAuthEmulator,
  createUserWithEmailAndPassword,
  fetchSignInMethodsForEmail,
  GoogleAuthProvider,
  inMemoryPersistence,
  initializeAuth,
  isSignInWithEmailLink,
  linkWithCredential,
  signInAnonymously,
  signInWithCredential,
  signInWithCustomToken,
  signInWithEmailAndPassword,
  signInWithEmailLink,
  signOut,
} from 'firebase/auth'
import type {Auth} from 'firebase/auth'
import {
  connectDatabaseEmulator,
  endAt,
  endBefore,
  equalTo,
  get,
  getDatabase,
  goOffline,
  increment,
  limitToFirst,
  limitToLast,
  onDisconnect,
  onValue,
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
import type {Database, QueryConstraint} from 'firebase/database'
import {connectFunctionsEmulator, getFunctions, httpsCallable} from 'firebase/functions'
import {
  connectStorageEmulator,
  getBytes,
  getMetadata,
  getStorage,
  listAll,
  ref as fileRef,
  uploadBytes,
  uploadBytesResumable,
} from 'firebase/storage'
import {WebSocket} from 'ws'
import {startEmulators} from './startEmulators.ts'
import type {EmulatorOptions} from './startEmulators.ts'
import {startOnFreePorts} from './startOnFreePorts.ts'
import {samplePeople} from './world/samplePeople.ts'

type Client = {
  app: FirebaseApp
  auth: Auth
  call: (name: string, payload?: Record<string, unknown>) => Promise<unknown>
  database: Database
}

let emulators: Awaited<ReturnType<typeof startEmulators>>
let clients: Client[] = []

const start = async (options: EmulatorOptions = {}) => {
  emulators = await startEmulators({portOffset: 'any', ...options})
}

const post = async (path: string, body: unknown) => {
  const response = await fetch(`http://127.0.0.1:${emulators.ports.functions}${path}`, {
    body: typeof body === 'string' ? body : JSON.stringify(body),
    method: 'POST',
  })
  const answer = (await response.json()) as {
    error?: {message: string}
    localId?: string
    sessionInfo?: string
  }
  return {body: answer, status: response.status}
}

const connect = (portOffset?: number): Client => {
  const ports =
    portOffset === undefined
      ? emulators.ports
      : {auth: 9099 + portOffset, database: 9000 + portOffset, functions: 5001 + portOffset}
  const app = initializeApp(
    {apiKey: 'local', projectId: 'demo-zorvi', storageBucket: 'local'},
    `client-${Math.random()}`,
  )
  const auth = initializeAuth(app, {persistence: inMemoryPersistence})
  connectAuthEmulator(auth, `http://127.0.0.1:${ports.auth}`, {disableWarnings: true})
  const database = getDatabase(app)
  connectDatabaseEmulator(database, '127.0.0.1', ports.database)
  const functions = getFunctions(app)
  connectFunctionsEmulator(functions, '127.0.0.1', ports.functions)
  const client = {
    app,
    auth,
    call: async (name: string, payload: Record<string, unknown> = {}) =>
      (await httpsCallable(functions, name)(payload)).data,
    database,
  }
  clients.push(client)
  return client
}

const signInAs = async (userId: string, portOffset?: number) => {
  const client = connect(portOffset)
  await signInWithCustomToken(client.auth, JSON.stringify({uid: userId}))
  return client
}

beforeAll(() => setLogLevel('error'))

afterEach(async () => {
  for (const {app, auth, database} of clients) {
    // Signing out ends the timer that would refresh the token in an hour.
    await signOut(auth)
    goOffline(database)
    await deleteApp(app)
  }
  clients = []
  await emulators.stop()
})

const {leader, member, visitor} = samplePeople
const runners = 'sample-runners'
const garden = 'sample-garden'

/** Every value that a listener hears, and a wait for the one that is looked for. */
const follow = (database: Database, path: string, ...constraints: QueryConstraint[]) => {
  const values: unknown[] = []
  const errors: string[] = []
  let wake = () => {}
  onValue(
    query(ref(database, path), ...constraints),
    snapshot => {
      values.push(snapshot.val())
      wake()
    },
    error => {
      errors.push('code' in error ? String(error.code) : error.message)
      wake()
    },
  )
  const until = async (isReached: () => boolean) => {
    while (!isReached()) await new Promise<void>(resolve => (wake = resolve))
  }
  return {errors, until, values}
}

describe('database', () => {
  beforeEach(() => start())

  const settings = `userSettings/${member.userId}`
  const counters = `userImpressions/${member.userId}`

  it('runs a transaction again when the stored value is another than it believed', async () => {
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

  it('shows the writer its own value once, and fills in time and sum', async () => {
    const {database} = await signInAs(member.userId)
    const heard = follow(database, `${counters}/Home`)
    await heard.until(() => heard.values.length === 1)
    await update(ref(database, `${counters}/Home`), {count: increment(1), lastTimestamp: 5})
    await update(ref(database, `${counters}/Home`), {count: increment(2), lastTimestamp: 6})
    expect(heard.values).toEqual([null, {count: 1, lastTimestamp: 5}, {count: 3, lastTimestamp: 6}])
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

  it('moves the window of a live query', async () => {
    const [{database}, other] = [await signInAs(member.userId), await signInAs(member.userId)]
    await set(ref(other.database, counters), {a: {at: 1}, b: {at: 2}})
    const heard = follow(database, counters, orderByChild('at'), limitToLast(2))
    await heard.until(() => heard.values.length === 1)
    await set(ref(other.database, `${counters}/c`), {at: 3})
    await heard.until(() => heard.values.length === 2)
    expect(heard.values[1]).toEqual({b: {at: 2}, c: {at: 3}})
    await set(ref(other.database, `${counters}/c`), null)
    await heard.until(() => heard.values.length === 3)
    expect(heard.values[2]).toEqual({a: {at: 1}, b: {at: 2}})
  })

  it('refuses a listener, takes a running one away, and allows it again', async () => {
    const {database} = await signInAs(member.userId)
    const stranger = follow(database, `userSettings/${leader.userId}`)
    await stranger.until(() => stranger.errors.length === 1)
    expect(stranger).toMatchObject({errors: ['PERMISSION_DENIED'], values: []})

    const own = follow(database, settings)
    await own.until(() => own.values.length === 1)
    await post('/test/deny', {paths: ['userSettings']})
    await own.until(() => own.errors.length === 1)
    await post('/test/deny', {paths: []})
    const again = follow(database, settings)
    await again.until(() => again.values.length === 1)
    expect(again.values[0]).toMatchObject({firstName: member.firstName})
  })

  it('writes what was left for the end of a connection', async () => {
    const [leaving, staying] = [await signInAs(member.userId), await signInAs(member.userId)]
    await onDisconnect(ref(leaving.database, `${counters}/left`)).set(true)
    const heard = follow(staying.database, `${counters}/left`)
    await heard.until(() => heard.values.length === 1)
    goOffline(leaving.database)
    await heard.until(() => heard.values.length === 2)
    expect(heard.values).toEqual([null, true])
  })

  /** Sends what no client would, as somebody or as nobody, and stays connected. */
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

  it('judges what would be stored, not what is wrapped around it', async () => {
    const own = {communityId: garden, deeplink: `/g/${garden}`, owner: {userId: leader.userId}}
    const forged = {...own, owner: {userId: member.userId}, type: 'role'}
    const write = (d: object) =>
      sendRaw([{a: 'p', b: {d, p: 'invites/personal/i1'}}], leader.userId)
    expect(await write({...own, '.value': forged})).toBe('permission_denied')
    const owner = {...own.owner, '.value': forged.owner}
    expect(await write({...own, owner})).toBe('permission_denied')
    expect(await write({...own, '.priority': 1})).toBe('ok')
  })

  it('lets no broken listener come between others and their writes', async () => {
    const broken = {p: `communityProfiles/${runners}`, q: {i: 5, l: 1}, t: 1}
    expect(await sendRaw([{a: 'q', b: broken}])).toBe('invalid_argument')
    const {database} = await signInAs(leader.userId)
    await set(ref(database, `communityProfiles/${runners}/description`), 'We run')
  })

  it('keeps few last words of a client, which all are written at once', async () => {
    const words = Array.from({length: 101}, (_, index) => ({
      a: 'o',
      b: {d: 1, p: `${counters}/x${index}`},
    }))
    expect(await sendRaw(words, member.userId)).toBe('invalid_argument')
  })

  it('keeps "__proto__" a key like any other', async () => {
    const {database} = await signInAs(member.userId)
    await set(ref(database, `${counters}/__proto__/polluted`), true)
    expect(emulators.world.database.read(`${counters}/__proto__/polluted`)).toBe(true)
    expect({}).not.toHaveProperty('polluted')
  })
})

describe('who may do what', () => {
  beforeEach(() => start())

  it.each([
    ['their own settings', visitor, `userSettings/${visitor.userId}`, true],
    ["another's settings", visitor, `userSettings/${member.userId}`, false],
    ["a group's page", visitor, `communityProfiles/${runners}`, true],
    ["a group's members from outside", visitor, `communityActiveMembers/${runners}`, false],
    ["a group's members from inside", member, `communityActiveMembers/${runners}`, true],
    ['hidden members as a member', member, `communityHiddenMembers/${runners}`, false],
    ['a hidden member', member, `communityMembers/${runners}/sample-neighbour-08`, false],
    ['a shown member', member, `communityMembers/${runners}/sample-neighbour-07`, true],
    ['requests as a member', member, `communityProspects/${runners}`, false],
    ['requests as a leader', leader, `communityProspects/${garden}`, true],
    ["another's private answers", member, `communityMemberPrivateInfo/${runners}/x`, false],
    ['a whole collection', leader, 'userSettings', false],
  ])('reading %s', async (_, {userId}, path, isAllowed) => {
    const {database} = await signInAs(userId)
    const outcome = get(ref(database, path)).then(
      () => true,
      () => false,
    )
    expect(await outcome).toBe(isAllowed)
  })

  it('ends a private chat for whoever is removed from it', async () => {
    const [host, guest] = [await signInAs(leader.userId), await signInAs(member.userId)]
    const people = {communityId: runners, title: 'Relay', userIds: [member.userId]}
    const {threadId} = (await host.call('chat-createCommunityChat', people)) as {threadId: string}
    const heard = follow(guest.database, `reactions/${threadId}`)
    await heard.until(() => heard.values.length === 1)
    await host.call('api-remove', {threadId, type: 'chatMember', userId: member.userId})
    await heard.until(() => heard.errors.length === 1)
    expect(heard.errors).toEqual(['PERMISSION_DENIED'])
  })

  it('ends the guest list of a personal event for whom its host has blocked', async () => {
    const [host, guest] = [await signInAs(leader.userId), await signInAs(visitor.userId)]
    const event = {name: 'Picnic', timestamp: Date.now() + 100_000_000}
    const eventId = String(await host.call('events-createEvent', {event}))
    const list = follow(guest.database, `eventAttendance/v2/${eventId}`)
    await list.until(() => list.values.length === 1)
    await host.call('api-create', {type: 'userBlock', userId: visitor.userId})
    await list.until(() => list.errors.length === 1)
    expect(list.errors).toEqual(['PERMISSION_DENIED'])
  })

  it('prints which write was refused, and to whom', async () => {
    const lines: string[] = []
    await emulators.stop()
    await start({print: line => lines.push(line)})
    const {database} = await signInAs(leader.userId)
    const changes = {description: 'x', metrics: null}
    const refusal = update(ref(database, `communityProfiles/${runners}`), changes)
    await expect(refusal).rejects.toMatchObject({code: 'PERMISSION_DENIED'})
    expect(lines).toContain(`Refused write: ${leader.userId}, communityProfiles/${runners}/metrics`)
  })

  it.each([
    ['a member list', leader, `communityMembers/${runners}/${visitor.userId}`, {id: 1}, false],
    ['the leads', leader, `communityProfiles/${runners}/leadUserIds/x`, true, false],
    ['a count', leader, `communityProfiles/${runners}/metrics/countActiveMembers`, 9, false],
    ['own groups', visitor, `userSettings/${visitor.userId}/communities/${runners}`, true, false],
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
  ])('writing %s', async (_, {userId}, path, value, isAllowed) => {
    const {database} = await signInAs(userId)
    const outcome = set(ref(database, path), value).then(
      () => true,
      (error: {code: string}) => error.code !== 'PERMISSION_DENIED',
    )
    expect(await outcome).toBe(isAllowed)
  })
})

describe('signing in', () => {
  beforeEach(() => start())

  const signInOperation = (name: string, body: unknown) =>
    post(`/identitytoolkit.googleapis.com/v1/accounts:${name}?key=local`, body)

  it('takes the code of a text once, and the sample code for sample numbers', async () => {
    const {body} = await signInOperation('sendVerificationCode', {phoneNumber: leader.phoneNumber})
    const wrong = {code: '000000', sessionInfo: body.sessionInfo}
    expect((await signInOperation('signInWithPhoneNumber', wrong)).body).toMatchObject({
      error: {message: 'INVALID_CODE'},
    })
    const right = {code: '123456', sessionInfo: body.sessionInfo}
    expect((await signInOperation('signInWithPhoneNumber', right)).body).toMatchObject({
      isNewUser: false,
      localId: leader.userId,
    })
    expect((await signInOperation('signInWithPhoneNumber', right)).status).toBe(400)
  })

  it.each<[string, (client: Client) => Promise<unknown>, string]>([
    [
      'a wrong password',
      ({auth}) => signInWithEmailAndPassword(auth, leader.email, 'wrong-one'),
      'auth/wrong-password',
    ],
    [
      'an unknown address',
      ({auth}) => signInWithEmailAndPassword(auth, 'nobody@example.com', 'secret'),
      'auth/user-not-found',
    ],
    [
      'a malformed address',
      ({auth}) => signInWithEmailAndPassword(auth, 'nobody', 'secret'),
      'auth/invalid-email',
    ],
    ['an unknown function', ({call}) => call('no-such'), 'functions/not-found'],
    [
      'a path as an id',
      ({call}) => call('api-fetch', {communityId: 'a/b', type: 'groupPage'}),
      'functions/invalid-argument',
    ],
    [
      'a missing id',
      ({call}) => call('api-fetch', {type: 'groupPage'}),
      'functions/invalid-argument',
    ],
    [
      'a signed-out join',
      ({call}) => call('members-joinCommunity', {communityId: runners}),
      'functions/unauthenticated',
    ],
  ])("answers %s with the client's own error", async (_, request, code) => {
    await expect(request(connect())).rejects.toMatchObject({code})
  })

  it('survives bodies that are no JSON', async () => {
    const started = performance.now()
    expect((await post('/demo/us-central1/api-fetch', '['.repeat(4_000_000))).status).toBe(400)
    expect(performance.now() - started).toBeLessThan(10_000)
    expect((await post('/demo/us-central1/api-fetch', '{')).status).toBe(400)
    expect((await signInOperation('lookup', '[]')).status).toBe(400)
    expect((await post('/%zz/%/o', '')).status).toBeLessThan(500)
  })

  it('links a provider to one account, and signs in with it', async () => {
    const google = GoogleAuthProvider.credential(
      JSON.stringify({email: 'g@example.com', sub: 'g1'}),
    )
    const {auth} = await signInAs(member.userId)
    await linkWithCredential(auth.currentUser!, google)
    const other = await signInAs(leader.userId)
    await expect(linkWithCredential(other.auth.currentUser!, google)).rejects.toMatchObject({
      code: 'auth/credential-already-in-use',
    })
    expect((await signInWithCredential(connect().auth, google)).user.uid).toBe(member.userId)
  })

  it('takes the password from an address that turns out to be another person', async () => {
    const [taker, owner] = [connect(), connect()]
    const email = 'mine@example.com'
    await createUserWithEmailAndPassword(taker.auth, email, 'taken-first')
    const google = GoogleAuthProvider.credential(JSON.stringify({email, sub: 'g2'}))
    await signInWithCredential(owner.auth, google)
    await expect(
      signInWithEmailAndPassword(taker.auth, email, 'taken-first'),
    ).rejects.toMatchObject({code: 'auth/wrong-password'})
  })

  it('leaves nobody else in the account of a confirmed address', async () => {
    const {accounts} = emulators.world
    const email = 'mine@example.com'
    const taker = accounts.add({email, phoneNumber: '+12025550199'})
    await signInOperation('sendOobCode', {email, requestType: 'EMAIL_SIGNIN'})
    const {oobCode = ''} = accounts.mails.at(-1) ?? {}
    await signInOperation('signInWithEmailLink', {email, oobCode})
    expect(taker).toMatchObject({emailVerified: true, phoneNumber: undefined})
  })

  it('mails links to itself and to the app, whatever a request says', async () => {
    const email = 'mine@example.com'
    await new Promise<void>(resolve => {
      const host = '127.0.0.1'
      const headers = {host: 'evil.example', origin: 'https://evil.example'}
      const path = '/demo/us-central1/sendResetPasswordEmail'
      const {functions: port} = emulators.ports
      emulators.world.accounts.add({email})
      request({headers, host, method: 'POST', path, port}, () => resolve()).end(
        JSON.stringify({data: {email}}),
      )
    })
    expect(emulators.world.accounts.mails.at(-1)?.oobLink).toMatch(/^http:\/\/localhost:/)
    expect(emulators.world.pageOrigin).toBe('')
  })

  const startMailAttempt = async (client: Client) => {
    const attempt = {build: 'e2e', email: member.email, secret: 'attempt-1'}
    await signInAnonymously(client.auth)
    await client.call('sendSignInCodeEmail', attempt)
    return attempt
  }

  it('signs in by the code of a mail', async () => {
    const client = connect()
    expect(await fetchSignInMethodsForEmail(client.auth, member.email)).toEqual(['emailLink'])
    const attempt = await startMailAttempt(client)
    await expect(
      client.call('signInLinkFromCode', {...attempt, verificationCode: '999999'}),
    ).rejects.toMatchObject({code: 'functions/invalid-argument'})
    const code = {...attempt, verificationCode: '123456'}
    const link = String(await client.call('signInLinkFromCode', code))
    expect(isSignInWithEmailLink(client.auth, link)).toBe(true)
    const {user} = await signInWithEmailLink(client.auth, member.email, link)
    expect(user.uid).toBe(member.userId)
    await client.call('verifyEmailDomain', code)
  })

  it('hands a link that is opened elsewhere to the device that waits', async () => {
    const client = connect()
    await startMailAttempt(client)
    const path = `auth/pendingEmailVerificationByUser/${client.auth.currentUser?.uid}/attempt-1`
    const heard = follow(client.database, path)
    const {oobLink} = emulators.world.accounts.mails.at(-1) ?? {oobLink: ''}
    // A mail program looks at the link before anybody reads the mail.
    expect(await (await fetch(oobLink)).text()).toContain('<button')
    expect(heard.values.at(-1) ?? null).toBeNull()
    expect((await fetch(oobLink, {method: 'POST'})).status).toBe(200)
    await heard.until(() => heard.values.at(-1) !== null && heard.values.length > 0)
    expect(heard.values.at(-1)).toEqual({signInLink: oobLink})
    const {user} = await signInWithEmailLink(client.auth, member.email, oobLink)
    expect(user.uid).toBe(member.userId)
  })
})

describe('groups', () => {
  beforeEach(() => start())

  it('joins in one update, which marks the onboarding and counts the member', async () => {
    const {call, database} = await signInAs(visitor.userId)
    const settings = follow(database, `userSettings/${visitor.userId}`)
    const count = follow(database, `communityProfiles/${runners}/metrics/countActiveMembers`)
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
    ['an account that may only ask', {sb: true}, runners, '', 'permission-denied'],
    ['a link that anybody can pass on', {}, garden, 'link', 'permission-denied'],
    ["another person's invite", {}, garden, 'others', 'permission-denied'],
    ['an invite by a plain member', {}, garden, 'members', 'permission-denied'],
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

  it('lets an account that may only ask in by no other door', async () => {
    await post('/test/claims', {claims: {sb: true}, userId: visitor.userId})
    const {call} = await signInAs(visitor.userId)
    const answer = {eventId: 'sample-weekly', rsvpStatus: 'yes', userId: visitor.userId}
    expect(await call('events-updateOneRsvp', answer)).toEqual({error: 'approval-required'})
    const purchase = {communityId: 'sample-climbers', priceId: 'climbers-monthly'}
    await expect(call('stripe-createSubscription', purchase)).rejects.toMatchObject({
      code: 'functions/permission-denied',
    })
  })

  it('lets a leader approve an open request, and its sender withdraw it', async () => {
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

  it('changes nothing when the new link is taken, else the name in both of its places', async () => {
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
    // A former link stands on posters.
    await save('greener-lane')
    const taken = call('community-updateCommunityProfile', {
      communityId: runners,
      communityProfile: {vanityUrl: 'green-lane'},
    })
    expect(await taken).toEqual({statusCode: 'vanity-url-already-exists'})
  })

  it('tells nothing more to someone who was removed', async () => {
    const [{database}, {call}] = [await signInAs(member.userId), await signInAs(leader.userId)]
    const members = follow(database, `communityActiveMembers/${runners}`)
    await members.until(() => members.values.length === 1)
    const removal = {communityId: runners, memberUserId: member.userId, type: 'communityMember'}
    await call('api-remove', removal)
    await members.until(() => members.errors.length === 1)
    expect(members.values).toHaveLength(1)
  })

  it('gives a role to members, with what it permits, and keeps someone in the lead', async () => {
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
    // What no role holds is everybody's; the lists left out just now were emptied.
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

  it('swaps two roles for those who lead, and leaves the order alone when one is gone', async () => {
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

  it('refuses an outdated app where a test asks for it', async () => {
    await post('/test/outdated', {name: 'members-joinCommunity'})
    const {call} = await signInAs(visitor.userId)
    await expect(call('members-joinCommunity', {communityId: runners})).rejects.toMatchObject({
      code: 'functions/failed-precondition',
      details: {preconditionType: 'min-code-version'},
    })
  })
})

it.each([
  ['en-US', 'ferry', ['Old Ferry Pier, New York']],
  ['en-US', 'cafe new', ['Café Marisol, New York']],
  ['ja-JP', '図書館', ['東京都 中央図書館']],
  ['ja-JP', 'サクラ', ['東京都 桜坂公園']],
  ['ja-JP', 'ferry', ['ニューヨーク 旧フェリー桟橋']],
  ['en-US', 'nowhere', []],
])('in %s, finds places by "%s"', async (locale, input, labels) => {
  await start()
  const {call} = connect()
  const search = {__context: {locale}, input}
  const answer = await call('location-fetchPlaceAutocompletions', search)
  const {places} = answer as {places: {label: string; placeId: string}[]}
  expect(places.map(({label}) => label)).toEqual(labels)
  for (const {label, placeId} of places) {
    const place = await call('location-fetchLocationFromPlaceId', {
      __context: {locale},
      placeId,
    })
    expect(place).toMatchObject({label, lat: expect.any(Number), long: expect.any(Number)})
  }
})

it('keeps files exactly, small ones and those sent in pieces', async () => {
  await start()
  const {app} = await signInAs(member.userId)
  const storage = getStorage(app)
  connectStorageEmulator(storage, '127.0.0.1', emulators.ports.storage)
  const bytes = Uint8Array.from({length: 700_000}, (_, index) => (index * 7) % 256)
  const folder = 'communities/sample-runners/threads'
  const small = fileRef(storage, `${folder}/a b.png`)
  const metadata = {contentType: 'image/png', customMetadata: {height: '10'}}
  await uploadBytes(small, bytes.subarray(0, 999), metadata)
  await uploadBytesResumable(fileRef(storage, `${folder}/deep/large.bin`), bytes)
  expect(Buffer.from(await getBytes(small))).toEqual(Buffer.from(bytes.subarray(0, 999)))
  const large = await getBytes(fileRef(storage, `${folder}/deep/large.bin`))
  expect(Buffer.compare(Buffer.from(large), Buffer.from(bytes))).toBe(0)
  expect(await getMetadata(small)).toMatchObject({...metadata, size: 999})
  const {items, prefixes} = await listAll(fileRef(storage, folder))
  expect([items.map(item => item.name), prefixes.map(item => item.name)]).toEqual([
    ['a b.png'],
    ['deep'],
  ])
  // Whoever could list everybody's pictures would have their addresses too.
  await expect(listAll(fileRef(storage, 'avatars'))).rejects.toThrow('permission')
})

it('keeps people signed in and their data when the process is ended and started again', async () => {
  await start()
  const dataFolder = mkdtempSync(join(tmpdir(), 'emulators-'))
  // Ports that were free a moment ago.
  const {portOffset: offset, stop} = await startOnFreePorts()
  await stop()
  const run = async () => {
    const server = spawn(process.execPath, [join(__dirname, 'main.ts')], {
      env: {...process.env, EMULATOR_DATA: dataFolder, EMULATOR_PORT_OFFSET: String(offset)},
      stdio: ['ignore', 'pipe', 'inherit'],
    })
    const isRunning = await Promise.race([
      once(server.stdout, 'data').then(() => true),
      once(server, 'exit').then(() => false),
    ])
    if (!isRunning) throw new Error('The back end did not start')
    return async () => {
      server.kill('SIGTERM')
      await once(server, 'exit')
    }
  }
  let end = await run()
  try {
    const {auth, database} = await signInAs(member.userId, offset)
    const bio = `userSettings/${member.userId}/bio`
    await set(ref(database, bio), 'written last')
    await end()
    end = await run()
    await auth.currentUser?.getIdToken(true)
    const other = await signInAs(member.userId, offset)
    expect((await get(ref(other.database, bio))).val()).toBe('written last')
  } finally {
    await end()
    rmSync(dataFolder, {recursive: true})
  }
}, 30_000)
