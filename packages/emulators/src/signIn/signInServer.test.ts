import {runMigrations} from '../migrations.ts'
import {openTestWorld} from '../testWorld.ts'
import {runSignIn} from './signInServer.ts'

const email = 'mine@example.com'
const {printed, world} = openTestWorld()
const {accounts} = world
const run = (name: string, body: object, address = 'home') =>
  runSignIn(name, {address, body: {...body}, world})

const resetPassword = () => {
  run('sendOobCode', {email, requestType: 'PASSWORD_RESET'})
  const {oobCode} = accounts.mails.at(-1)!
  return run('resetPassword', {newPassword: 'chosen-by-mail', oobCode})
}

beforeEach(() => {
  for (const {userId} of accounts.all()) accounts.remove(userId)
  world.rateLimiter.clear()
})

const openMail = () => {
  run('sendOobCode', {email, requestType: 'EMAIL_SIGNIN'})
  return run('signInWithEmailLink', {email, oobCode: accounts.mails.at(-1)!.oobCode})
}
const openGoogle = (claims: object = {}, idToken = '') => {
  const token = JSON.stringify({email, sub: 'g9', ...claims})
  const postBody = String(new URLSearchParams({id_token: token, providerId: 'google.com'}))
  return run('signInWithIdp', {idToken, postBody})
}
const phoneNumber = '+12025550177'
const enterCode = (idToken = '') => {
  run('sendVerificationCode', {phoneNumber})
  const {code, sessionInfo} = accounts.texts.at(-1)!
  return run('signInWithPhoneNumber', {code, idToken, sessionInfo})
}
const advanceMinutes = (minutes: number) => jest.useFakeTimers({now: Date.now() + minutes * 60_000})
afterEach(() => jest.useRealTimers())

it.each([
  ['a new password', resetPassword],
  ['an e-mailed link', openMail],
  ['Google', () => openGoogle()],
])('signs in to the existing account of the e-mail address with %s', (_, signIn) => {
  const account = accounts.add({email, phoneNumber: '+12025550199', plainPassword: 'secret'})
  signIn()
  expect(accounts.all()).toEqual([account])
  expect(account).toMatchObject({email, phoneNumber: '+12025550199'})
})

it('signs all devices out when the password is reset by e-mail', () => {
  const {refreshToken} = accounts.signIn(accounts.add({email, plainPassword: 'secret'}), 'password')
  resetPassword()
  expect(accounts.refresh(refreshToken)).toBeNull()
})

it('ignores an e-mail address that Google hasn’t verified', () => {
  const account = accounts.add({email, plainPassword: 'secret'})
  expect(openGoogle({email_verified: false})).toMatchObject({isNewUser: true})
  expect(accounts.findByEmail(email)).toBe(account)
  expect(accounts.findByIdentity('google.com', 'g9')?.email).toBeUndefined()
})

it('rejects a password for an unverified e-mail address', () => {
  const password = 'secret'
  expect(() => run('signUp', {email, password})).toThrow('OPERATION_NOT_ALLOWED')
  const ownEmail = 'known@example.com'
  for (const fields of [{email: ownEmail}, {phoneNumber: '+12025550199'}, {}]) {
    const account = accounts.add(fields)
    const {idToken} = accounts.signIn(account, 'phone')
    for (const name of ['signUp', 'update']) {
      expect(() => run(name, {email, idToken, password})).toThrow('OPERATION_NOT_ALLOWED')
    }
    expect(account).toEqual({...account, ...fields, password: undefined})
  }
  expect(accounts.findByEmail(email)).toBeUndefined()
})

it('sets a password for a verified e-mail address, unless another account uses it', () => {
  const account = accounts.add({confirmedEmail: email, phoneNumber: '+12025550199'})
  const {idToken} = accounts.signIn(account, 'phone')
  const other = accounts.add({email})
  expect(() => run('signUp', {email, idToken, password: 'secret'})).toThrow('EMAIL_EXISTS')
  accounts.remove(other.userId)
  run('signUp', {email, idToken, password: 'secret'})
  expect(run('signInWithPassword', {email, password: 'secret'})).toMatchObject({
    localId: account.userId,
  })
})

it('doesn’t add an e-mail address to a signed-in account by an e-mailed link', () => {
  const account = accounts.add({phoneNumber: '+12025550199'})
  const {idToken} = accounts.signIn(account, 'phone')
  run('sendOobCode', {email, requestType: 'EMAIL_SIGNIN'})
  const {oobCode} = accounts.mails.at(-1)!
  expect(() => run('signInWithEmailLink', {email, idToken, oobCode})).toThrow(
    'OPERATION_NOT_ALLOWED',
  )
  expect(account.email).toBeUndefined()
})

it('requires a recent sign-in to change the password', () => {
  const account = accounts.add({email, plainPassword: 'secret'})
  const {idToken} = accounts.signIn(account, 'password')
  advanceMinutes(6)
  for (const name of ['signUp', 'update']) {
    expect(() => run(name, {email, idToken, password: 'stolen'})).toThrow('CREDENTIAL_TOO_OLD')
  }
  expect(accounts.hasPassword(account, 'secret')).toBe(true)
})

describe('an old session', () => {
  const former = '+12025550199'
  const open = () => {
    const account = accounts.add({email, phoneNumber: former, plainPassword: 'secret'})
    openGoogle()
    return {account, idToken: accounts.signIn(account, 'phone').idToken}
  }

  it('can’t add Google or remove sign-in methods', () => {
    const {account, idToken} = open()
    const before = structuredClone(account)
    advanceMinutes(6)
    expect(() => openGoogle({sub: 'thief'}, idToken)).toThrow('CREDENTIAL_TOO_OLD')
    for (const name of ['signUp', 'update']) {
      for (const provider of ['google.com', 'password', 'phone']) {
        const removal = {deleteProvider: [provider], idToken}
        expect(() => run(name, removal)).toThrow('CREDENTIAL_TOO_OLD')
      }
    }
    expect(account).toEqual(before)
  })

  it.each([
    ['Google', 4, (idToken: string) => openGoogle({sub: 'second'}, idToken)],
    ['a phone number', 60 * 24 * 7, enterCode],
  ])('keeps its sign-in time when it adds %s', (_, minutes, add) => {
    const {account} = open()
    const {refreshToken} = accounts.signIn(account, 'phone')
    advanceMinutes(minutes)
    const renewed = accounts.refresh(refreshToken)!
    const {idToken} = add(renewed.idToken)
    advanceMinutes(2)
    expect(() => run('update', {idToken, password: 'stolen'})).toThrow('CREDENTIAL_TOO_OLD')
  })

  it.each([
    [
      'replaces',
      former,
      'en',
      [
        `Text to ${former}: You no longer sign in`,
        `E-mail to ${email}: You now sign in to Zorvi with the phone number ${phoneNumber}, no longer`,
      ],
    ],
    [
      'replaces',
      former,
      'ja',
      [
        `Text to ${former}: Zorviへのログインに`,
        `E-mail to ${email}: Zorviへのログインには、${former}の代わりに${phoneNumber}`,
      ],
    ],
    ['adds', undefined, 'en', [`E-mail to ${email}: You can now sign in`]],
  ])('notifies the owner when it %s a phone number (%s, %s)', (_, known, language, sent) => {
    const {account, idToken} = open()
    accounts.update(account, {phoneNumber: known})
    world.database.write({[`languages/${account.userId}`]: language})
    printed.length = 0
    enterCode(idToken)
    expect(account.phoneNumber).toBe(phoneNumber)
    const code = expect.stringContaining(`Text to ${phoneNumber}`)
    expect(printed).toEqual([code, ...sent.map(line => expect.stringContaining(line))])
  })
})

it.each([
  ['Google', (idToken: string) => openGoogle({}, idToken)],
  ['a phone number', enterCode],
])('registers an anonymous user with an old session by %s', (_, register) => {
  const visitor = String(run('signUp', {}).refreshToken)
  advanceMinutes(60 * 24 * 7)
  const {localId} = register(accounts.refresh(visitor)!.idToken)
  expect(accounts.all()).toMatchObject([{userId: localId}])
})

it('doesn’t remove the last sign-in method', () => {
  const account = accounts.add({phoneNumber})
  const {idToken} = accounts.signIn(account, 'phone')
  expect(() => run('update', {deleteProvider: ['phone'], idToken})).toThrow('OPERATION_NOT_ALLOWED')
  expect(account.phoneNumber).toBe(phoneNumber)
})

it('makes a removed e-mail address available to other accounts', () => {
  const account = accounts.add({email, phoneNumber: '+12025550199', plainPassword: 'secret'})
  const {idToken} = accounts.signIn(account, 'phone')
  run('update', {deleteProvider: ['password'], idToken})
  expect(openMail()).toMatchObject({isNewUser: true})
})

it('removes unverified e-mail addresses that earlier versions stored, and nothing else', () => {
  const stored = (userId: string, fields: object) => ({
    ...structuredClone(accounts.add({userId})),
    password: 'hash',
    ...fields,
  })
  const snapshot = {
    accounts: [
      stored('verified', {email: 'a@example.com', emailVerified: true, signsInByLink: true}),
      stored('unverified', {email: 'b@example.com', emailVerified: false}),
      stored('mistyped', {
        confirmedEmail: 'old@example.com',
        email: 'odl@example.com',
        emailVerified: false,
      }),
      stored('taken', {
        confirmedEmail: 'a@example.com',
        email: 'c@example.com',
        emailVerified: false,
      }),
    ],
    mails: [],
    sessions: [],
  }
  accounts.restore(structuredClone(snapshot))
  runMigrations(world)
  const emails = accounts.all().map(account => account.email)
  expect(emails).toEqual(['a@example.com', undefined, 'old@example.com', undefined])
  expect(accounts.all().every(({password}) => password === 'hash')).toBe(true)
  // Running the migrations again changes nothing.
  runMigrations(world)
  expect(accounts.all().map(account => account.email)).toEqual(emails)
})

it('blocks an IP address after wrong passwords, but not the owner’s', () => {
  accounts.add({email, plainPassword: 'secret'})
  const enter = (password: string, address: string) =>
    run('signInWithPassword', {email, password}, address)
  for (let count = 0; count < 30; count += 1) {
    expect(() => enter('wrong', 'stranger')).toThrow('INVALID_PASSWORD')
  }
  expect(() => enter('secret', 'stranger')).toThrow('TOO_MANY_ATTEMPTS')
  expect(enter('secret', 'home')).toMatchObject({email})
})

it.each([
  [false, 'Text to +819012345678: Your Zorvi code is '],
  [true, 'Text to +819012345678: Zorviの認証コードは'],
])('sends a code in the app’s language (Japanese: %s)', (isJapanese, begin) => {
  const body = {phoneNumber: '+819012345678'}
  runSignIn('sendVerificationCode', {body, isJapanese, world})
  expect(printed.at(-1)).toContain(begin)
})
