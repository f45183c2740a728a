import {request} from 'node:http'
import {
  fetchSignInMethodsForEmail,
  GoogleAuthProvider,
  isSignInWithEmailLink,
  linkWithCredential,
  signInAnonymously,
  signInWithCredential,
  signInWithEmailAndPassword,
  signInWithEmailLink,
  updatePassword,
} from 'firebase/auth'
import {ref, set} from 'firebase/database'
import {connect, emulators, listenTo, post, signInAs, withBackEnd} from '../testBackEnd.ts'
import type {Client} from '../testBackEnd.ts'
import {samplePeople} from '../samples/samplePeople.ts'

withBackEnd()

const {leader, member} = samplePeople
const runners = 'sample-runners'

describe('signing in', () => {
  const signInOperation = (name: string, body: unknown) =>
    post(`/identitytoolkit.googleapis.com/v1/accounts:${name}?key=local`, body)

  it('accepts a text message code once, and the fixed code for sample numbers', async () => {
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
      'joining a group without signing in',
      ({call}) => call('members-joinCommunity', {communityId: runners}),
      'functions/unauthenticated',
    ],
  ])('returns the matching Firebase error for %s', async (_, request, code) => {
    await expect(request(connect())).rejects.toMatchObject({code})
  })

  it('rejects bodies that aren’t valid JSON', async () => {
    const started = performance.now()
    expect((await post('/demo/us-central1/api-fetch', '['.repeat(4_000_000))).status).toBe(400)
    expect(performance.now() - started).toBeLessThan(10_000)
    expect((await post('/demo/us-central1/api-fetch', '{')).status).toBe(400)
    expect((await signInOperation('lookup', '[]')).status).toBe(400)
    expect((await post('/%zz/%/o', '')).status).toBeLessThan(500)
  })

  it('links a Google account to one account only, and signs in with it', async () => {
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

  it('signs the other devices out immediately when the password changes', async () => {
    const {userId} = leader
    const [otherDevice, currentDevice] = [await signInAs(userId), await signInAs(userId)]
    const settings = `userSettings/${userId}`
    const device = `userDevices/${userId}/lost`
    await set(ref(otherDevice.database, device), {notificationToken: 'token'})
    const [otherListener, currentListener] = [otherDevice, currentDevice].map(({database}) =>
      listenTo(database, settings),
    )
    await Promise.all(
      [otherListener, currentListener].map(({until, values}) => until(() => !!values[0])),
    )
    const token = await otherDevice.auth.currentUser!.getIdToken()

    await updatePassword(currentDevice.auth.currentUser!, 'chosen-anew')
    emulators.world.database.write({[`${settings}/bio`]: 'My door code is 4711'})
    await currentListener.until(() => JSON.stringify(currentListener.values).includes('4711'))
    expect(emulators.world.database.read(device)).toBeNull()
    await set(ref(currentDevice.database, device), {notificationToken: 'token'})
    await currentDevice.call('user-updateUserSettings', {settings: {bio: 'Still here'}})

    expect(JSON.stringify(otherListener.values)).not.toContain('4711')
    await new Promise<void>(resolve => {
      otherDevice.auth.onAuthStateChanged(user => user ?? resolve())
    })
    const change = (operation: string, body: object) =>
      signInOperation(operation, {idToken: token, ...body})
    expect((await change('update', {password: 'taken-back'})).body.error?.message).toBe(
      'TOKEN_EXPIRED',
    )
    const headers = {Authorization: `Bearer ${token}`}
    for (const [port, path] of [
      [emulators.ports.functions, '/demo/us-central1/user-deleteAccount'],
      [emulators.ports.storage, '/v0/b/local/o?name=avatars/a.png'],
    ] as const) {
      const address = `http://127.0.0.1:${port}${path}`
      const {status} = await fetch(address, {body: '{}', headers, method: 'POST'})
      expect([401, 403]).toContain(status)
    }
  })

  it('ignores foreign Host and Origin headers in e-mailed links', async () => {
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

  it('signs in with an e-mailed code', async () => {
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

  it('passes a link opened on another device to the one that requested it', async () => {
    const client = connect()
    await startMailAttempt(client)
    const path = `auth/pendingEmailVerificationByUser/${client.auth.currentUser?.uid}/attempt-1`
    const listener = listenTo(client.database, path)
    const {oobLink} = emulators.world.accounts.mails.at(-1) ?? {oobLink: ''}
    // Mail programs fetch links with GET to check them.
    expect(await (await fetch(oobLink)).text()).toContain('<button')
    expect(listener.values.at(-1) ?? null).toBeNull()
    expect((await fetch(oobLink, {method: 'POST'})).status).toBe(200)
    await listener.until(() => listener.values.at(-1) !== null && listener.values.length > 0)
    expect(listener.values.at(-1)).toEqual({signInLink: oobLink})
    const {user} = await signInWithEmailLink(client.auth, member.email, oobLink)
    expect(user.uid).toBe(member.userId)
  })
})
