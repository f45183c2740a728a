import {onlineManager} from '@tanstack/react-query'
import {getDatabase, goOffline, goOnline} from 'firebase/database'
import {getDefaultStore} from 'jotai'
import {Addresses} from '@/config/settings'
import {GetZorviConfig} from '@/config/ZorviConfig'
import {
  AppUpgradeModalLastShownAtAtom,
  ShowAppUpgradeModalAtom,
} from '@/model/device/upgradePromptAtoms'
import {linkOfReferrer} from '@/model/navigation/links/playStorePage'
import {storage} from '@/model/store/storage/storage'
import {callFunction} from './calls/callFunction'
import {CallableError, FirebaseFunctions} from './calls/FirebaseFunctions'
import type {CallableName, NamedCallable} from './calls/callableNames'
import {FirebaseFunctionsCallable} from './calls/FirebaseFunctionsCallable'
import {FirebaseFunctionsErrorWasHandled} from './calls/FirebaseFunctionsError'
import {
  FirebaseSetFunctionsContext,
  FirebaseUpdateFunctionsDependencies,
} from './calls/functionsDependencies'
import {WarmUpFunction} from './calls/WarmUpFunction'
import {attachListener} from './database/attachListener'
import {databasePath} from './database/databasePath'
import {FirebaseDatabase} from './database/FirebaseDatabase'
import {getServerTimestamp} from './database/getServerTimestamp'
import {CleanUpAllSharedListeners, Listeners} from './database/Listeners'
import {RetriableFirebaseListener} from './database/RetriableFirebaseListener'
import {FirebaseServerIncrement, FirebaseServerTimestamp} from './database/serverValues'
import {writeIfUnchanged} from './database/writeIfUnchanged'
import {readWhileConnected, writeWhileConnected} from './database/writeWhileConnected'
import {FirebaseAuth} from './FirebaseAuth'
import {signInWithEmailAndPassword} from './firebaseClients'
import {FirebaseInstallations} from './FirebaseInstallations'
import {FirebaseStorage} from './FirebaseStorage'
import {MobileDynamicLinksService} from './shortLinks/MobileDynamicLinksService'
import {startTestBackEnd, until} from './testBackEnd'
import {emulatedServicesAddress} from './UseFirebaseEmulators'

let backEnd: Awaited<ReturnType<typeof startTestBackEnd>>
let ownPath: string

beforeAll(async () => {
  backEnd = await startTestBackEnd()
  const account = {email: 'runner@zorvi.example', plainPassword: 'long enough'}
  backEnd.world.accounts.add(account)
  const {user} = await signInWithEmailAndPassword(
    FirebaseAuth(),
    account.email,
    account.plainPassword,
  )
  ownPath = databasePath`/userInteractions/${user.uid}`
})

afterAll(() => backEnd.stop())

beforeEach(() => {
  backEnd.world.deny([])
  backEnd.world.faults.clear()
})

describe('database', () => {
  it('rejects a write while offline, and doesn’t send it later', async () => {
    const home = FirebaseDatabase().ref(ownPath)
    const write = (count: number) => writeWhileConnected(() => home.set({count}))
    await write(1)
    goOffline(getDatabase())
    onlineManager.setOnline(false)
    await expect(write(2)).rejects.toMatchObject({code: 'database/disconnected'})
    onlineManager.setOnline(true)
    goOnline(getDatabase())
    expect((await home.once('value')).val()).toEqual({count: 1})
  })

  it('rejects a read when the connection is lost', async () => {
    const read = () => {
      goOffline(getDatabase())
      return FirebaseDatabase().ref(`${ownPath}/unread`).once('value')
    }
    await expect(readWhileConnected(read)).rejects.toMatchObject({code: 'database/disconnected'})
    goOnline(getDatabase())
  })

  it('waits for a connection that opens slowly', async () => {
    goOffline(getDatabase())
    const reading = readWhileConnected(() => FirebaseDatabase().ref(ownPath).once('value'))
    setTimeout(() => goOnline(getDatabase()), 2500)
    await expect(reading).resolves.toBeDefined()
  })

  it('rejects a write based on an outdated value, and applies a resent write only once', async () => {
    const {database} = backEnd.world
    const policy = `${ownPath.slice(1)}/policy`
    const save = (own: string, baseValue?: string) =>
      writeIfUnchanged(ownPath, {policy: own}, {policy: baseValue})
    await save('automatic')
    database.write({[policy]: 'manual'})
    await expect(save('open', 'automatic')).rejects.toMatchObject({
      details: {reason: 'changed-meanwhile'},
    })
    expect(database.read(policy)).toBe('manual')

    // The connection is lost right after the write, before the client gets the response. Meanwhile, another
    // user changes the value back.
    const written = new Promise<void>(resolve => {
      database.onChange(() => {
        if (database.read(policy) !== 'automatic') return
        goOffline(getDatabase())
        resolve()
      })
    })
    const saved = save('automatic', 'manual')
    await written
    database.write({[policy]: 'manual'})
    goOnline(getDatabase())
    await saved
    expect(database.read(policy)).toBe('manual')
  })

  it('updates several paths, resolves server values and omits undefined fields', async () => {
    const home = FirebaseDatabase().ref(ownPath)
    await home.set({count: 2, note: undefined, seen: [{at: 1, by: undefined}]})
    await FirebaseDatabase()
      .ref()
      .update({
        [`${ownPath}/at`]: FirebaseServerTimestamp(),
        [`${ownPath}/count`]: FirebaseServerIncrement(3),
      })
    const stored = (await home.once('value')).val<{at: number}>()
    expect(stored).toEqual({at: expect.any(Number), count: 5, seen: [{at: 1}]})
    expect(Math.abs(stored!.at - (await getServerTimestamp()))).toBeLessThan(2000)
  })

  it('returns the newest children of an ordered query', async () => {
    const list = FirebaseDatabase().ref(`${ownPath}/list`)
    for (const order of [3, 1, 2]) await list.push({order})
    const newest = await list.orderByChild('order').startAt(1).limitToLast(2).once('value')
    const orders = Object.values(newest.val<Record<string, {order: number}>>() ?? {})
    expect(orders.map(({order}) => order).sort()).toEqual([2, 3])
  })

  it('detaches one listener and keeps the other on the same path', async () => {
    const [first, second] = [FirebaseDatabase().ref(ownPath), FirebaseDatabase().ref(ownPath)]
    const [toFirst, toSecond]: [unknown[], unknown[]] = [[], []]
    first.on('value', snapshot => toFirst.push(snapshot.val()))
    second.on('value', snapshot => toSecond.push(snapshot.val()))
    await first.set('one')
    first.off()
    await second.set('two')
    second.off()
    expect(toFirst.at(-1)).toBe('one')
    expect(toSecond.at(-1)).toBe('two')
  })

  it('reports denied reads, writes and listeners with the same error code', async () => {
    const closed = FirebaseDatabase().ref('/closed')
    const refusal = expect.objectContaining({code: 'database/permission-denied'})
    await expect(closed.once('value')).rejects.toEqual(refusal)
    await expect(closed.set(1)).rejects.toEqual(refusal)
    await expect(
      new Promise((_, reject) => closed.on('child_added', () => {}, reject)),
    ).rejects.toEqual(refusal)
  })
})

describe('a listener that is denied at first', () => {
  const getReference = () => FirebaseDatabase().ref('/userProfiles/someone/groups/new')

  const follow = (names: unknown[], attempts: number[], allowAt: number) =>
    RetriableFirebaseListener(shouldRetry => {
      attempts.push(attempts.length + 1)
      if (attempts.length === allowAt) backEnd.world.deny([])
      attachListener(
        Listeners,
        'COMMUNITY_MEMBER_FIELD_SPEC',
        'new',
        getReference,
        {
          child_added: snapshot => names.push(snapshot.key),
          child_removed: () => {},
          value: () => {},
        },
        shouldRetry,
      )
    })

  it('is retried until it has access, and then attached once', async () => {
    backEnd.world.database.write({'userProfiles/someone/groups/new': {first: 1}})
    backEnd.world.deny([['userProfiles']])
    const names: unknown[] = []
    const attempts: number[] = []
    follow(names, attempts, 3)
    await until(() => names.length > 0)
    follow(names, attempts, 0)
    backEnd.world.database.write({'userProfiles/someone/groups/new/second': 2})
    await until(() => names.length > 1)
    expect(names).toEqual(['first', 'second'])
    expect(attempts).toHaveLength(4)
    CleanUpAllSharedListeners()
  })

  it('is not retried after signing out', async () => {
    backEnd.world.deny([['userProfiles']])
    const attempts: number[] = []
    follow([], attempts, 2)
    await until(() => !Listeners.COMMUNITY_MEMBER_FIELD_SPEC.new)
    CleanUpAllSharedListeners()
    await new Promise(resolve => setTimeout(resolve, 700))
    expect(attempts).toEqual([1])
  })
})

describe('functions', () => {
  const refuse = (name: string) =>
    backEnd.world.faults.set(name, {
      code: 'failed-precondition',
      details: {preconditionType: 'min-code-version'},
      message: 'Too old',
    })

  it.each<[NamedCallable, boolean | undefined, number]>([
    ['events-checkInAttendee', true, 1],
    ['members-joinCommunity', undefined, 0],
  ])(
    '%s of an outdated app fails with "upgrade-required"',
    async (name, enableGlobalErrorHandling, timesHandled) => {
      const handleError = jest.fn(() => true)
      FirebaseUpdateFunctionsDependencies({globalErrorHandler: {handleError}})
      refuse(name)
      const failure: unknown = await FirebaseFunctionsCallable({
        enableGlobalErrorHandling,
        name,
        payload: {},
      }).catch(error => error)
      expect(failure).toMatchObject({code: 'upgrade-required', message: 'Too old'})
      expect(handleError).toHaveBeenCalledTimes(timesHandled)
      expect(getDefaultStore().get(ShowAppUpgradeModalAtom)).toBe(timesHandled === 0)
      getDefaultStore().set(ShowAppUpgradeModalAtom, false)
      expect(FirebaseFunctionsErrorWasHandled(failure)).toBe(timesHandled === 1)
    },
  )

  it('warming up a function doesn’t repeat a recent upgrade prompt', async () => {
    getDefaultStore().set(AppUpgradeModalLastShownAtAtom, Date.now())
    const logWarning = jest.fn()
    // For known functions, the local back end ignores the fault and accepts the warm-up.
    refuse('unknown-function')
    await WarmUpFunction('unknown-function' as CallableName, {logWarning})
    expect(logWarning.mock.lastCall?.[2]).toMatchObject({code: 'upgrade-required'})
    expect(getDefaultStore().get(ShowAppUpgradeModalAtom)).toBe(false)
  })

  it('rejects for the caller even if showing the error fails', async () => {
    const handleError = () => {
      throw new Error('No snackbar')
    }
    const logWarning = jest.fn()
    FirebaseUpdateFunctionsDependencies({globalErrorHandler: {handleError}, logger: {logWarning}})
    refuse('events-saveEventPayment')
    await expect(
      FirebaseFunctionsCallable({
        enableGlobalErrorHandling: true,
        name: 'events-saveEventPayment',
        payload: {},
      }),
    ).rejects.toMatchObject({code: 'upgrade-required', handled: false})
    expect(logWarning).toHaveBeenCalledTimes(1)
  })

  it('fails if the user’s token can’t be renewed, instead of calling as nobody', async () => {
    const renewal = jest
      .spyOn(FirebaseAuth().currentUser!, 'getIdToken')
      .mockRejectedValue(new Error('The network has changed'))
    const call = FirebaseFunctions().httpsCallable('api-fetch')
    await expect(call({filter: 'upcoming', type: 'myEvents'})).rejects.toMatchObject({
      code: 'unavailable',
    })
    renewal.mockRestore()
  })

  it('rejects a call after its timeout', async () => {
    backEnd.world.faults.set('api-fetch', {code: '', delay: 300})
    const call = FirebaseFunctions().httpsCallable('api-fetch', {timeout: 50})
    await expect(call({type: 'none'})).rejects.toMatchObject({code: 'deadline-exceeded'})
  })

  it.each([
    ['is not retried after its timeout', {code: '', delay: 300}, 50, 1],
    ['is retried only for the rest of its timeout', {code: 'unavailable', delay: 500}, 800, 2],
  ])('a call that changes data %s', async (_, fault, timeout, tries) => {
    backEnd.world.faults.set('events-checkInAttendee', fault)
    const requests = jest.spyOn(globalThis, 'fetch')
    const call = FirebaseFunctions().httpsCallable('events-checkInAttendee', {timeout})
    await expect(call({})).rejects.toMatchObject({code: 'deadline-exceeded'})
    expect(requests).toHaveBeenCalledTimes(tries)
    requests.mockRestore()
  })

  it('callFunction reports the same errors as the Functions client', async () => {
    const call = (name: string, timeout?: number) =>
      callFunction({
        address: `${emulatedServicesAddress()}/any/any/${name}`,
        data: {type: 'none'},
        headers: async () => ({}),
        timeout,
      })
    refuse('events-checkInAttendee')
    await expect(call('events-checkInAttendee')).rejects.toMatchObject({
      code: 'failed-precondition',
      details: {preconditionType: 'min-code-version'},
      message: 'Too old',
    })
    backEnd.world.faults.set('api-fetch', {code: '', delay: 300})
    await expect(call('api-fetch', 50)).rejects.toMatchObject({code: 'deadline-exceeded'})
    const offline = {address: 'http://localhost:1', data: null, headers: async () => ({})}
    await expect(callFunction(offline)).rejects.toMatchObject({code: 'unavailable'})
  })

  it('doesn’t take a proxy’s page for the function’s refusal', async () => {
    const page = new Response('<h1>Blocked</h1>', {status: 404})
    const requests = jest.spyOn(globalThis, 'fetch').mockResolvedValue(page)
    const call = callFunction({address: 'https://any', data: null, headers: async () => ({})})
    await expect(call).rejects.toMatchObject({code: 'unavailable'})
    requests.mockRestore()
    // The iOS client's error for the same page.
    expect(new CallableError({code: 'not-found', message: 'NOT FOUND'}).code).toBe('unavailable')
  })

  it('sends the context with calls and warm-ups, and logs one warning for a failed warm-up', async () => {
    const requests = jest.spyOn(globalThis, 'fetch')
    const context = {
      appVersion: '1.0',
      buildVariant: 'e2e',
      codeVersion: 108,
      formFactor: 'mobile',
      locale: 'ja',
      os: 'ios',
      platform: 'ios',
      timezone: 'Asia/Tokyo',
    }
    FirebaseSetFunctionsContext(context)
    const logWarning = jest.fn()
    await WarmUpFunction('unknown-function' as CallableName, {logWarning})
    await FirebaseFunctions()
      .httpsCallable('unknown-function')({id: 1})
      .catch(() => {})
    const bodies = requests.mock.calls.map(([, options]) => JSON.parse(String(options?.body)).data)
    requests.mockRestore()
    expect(bodies).toEqual([
      {__context: context, warmUp: true},
      {__context: {...context, requestId: expect.any(String)}, id: 1},
    ])
    expect(logWarning.mock.calls).toEqual([
      [
        expect.anything(),
        'error warming up function',
        {code: 'not-found', functionName: 'unknown-function'},
      ],
    ])
  })
})

it('uploads a file and reports progress', async () => {
  const file = FirebaseStorage().ref('/avatars/runner', 'a b.txt')
  const progress: number[] = []
  const stored = await file.put('data:text/plain;base64,aGVsbG8=', {
    metadata: {customMetadata: {photoId: 'p1'}},
    onProgress: (sent, total) => progress.push(sent / total),
  })
  expect(stored).toMatchObject({fullPath: 'avatars/runner/a b.txt', name: 'a b.txt'})
  expect(progress.at(-1)).toBe(1)
  expect(await (await fetch(await file.getDownloadURL())).text()).toBe('hello')
})

it('keeps one installation id and registers it', async () => {
  const id = await FirebaseInstallations.getId()
  expect(id).toMatch(/^[cdef][\w-]{21}$/)
  await until(() => storage.getString('FirebaseInstallation')?.includes('true') ?? false)
  expect(await FirebaseInstallations.getId()).toBe(id)
})

describe('links', () => {
  const links = new MobileDynamicLinksService()
  const request = {path: '/g/run?fdl=1', requireApp: false, zorviConfig: GetZorviConfig('alpha')}
  const longLink =
    'https://dev.link.zorvi.example/?link=https%3A%2F%2Falpha.zorvi.example%2Fg%2Frun%3Ffdl%3D1'

  it('include the app and the preview if requested', async () => {
    expect(await links.generateLink(request)).toBe(longLink)
    const link = await links.generateLink({
      ...request,
      navigation: {forcedRedirectEnabled: true},
      requireApp: true,
      social: {description: '🏃'.repeat(999), title: 'Join us & run'},
    })
    expect(Object.fromEntries(new URL(link).searchParams)).toMatchObject({
      apn: 'com.danvik.debug',
      efr: '1',
      ibi: 'com.danvik.debug',
      sd: '🏃'.repeat(200),
      st: 'Join us & run',
    })
    const store = new URL(new URL(link).searchParams.get('afl') ?? '')
    expect(linkOfReferrer(store.searchParams.get('referrer') ?? '')).toBe(
      'https://alpha.zorvi.example/g/run?fdl=1',
    )
  })

  it.each([
    ['without a service the long link is used', '', /^https:\/\/dev\.link/, 0],
    ['the service shortens the link', '/v1/shortLinks', /\/s\/\w+$/, 0],
    ['the long link is used if the service fails', '/nowhere', /^https:\/\/dev\.link/, 1],
  ])('%s', async (_, service, expected, errors) => {
    const logError = jest.fn()
    Addresses.shortLinkService = service && `${emulatedServicesAddress()}${service}`
    expect(await links.generateShortLink(request, {logError})).toMatch(expected)
    expect(logError).toHaveBeenCalledTimes(errors)
  })
})
