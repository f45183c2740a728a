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
  world.uses.clear()
})

const openMail = () => {
  run('sendOobCode', {email, requestType: 'EMAIL_SIGNIN'})
  return run('signInWithEmailLink', {email, oobCode: accounts.mails.at(-1)!.oobCode})
}
const openGoogle = () => {
  const token = JSON.stringify({email, sub: 'g9'})
  const postBody = String(new URLSearchParams({id_token: token, providerId: 'google.com'}))
  return run('signInWithIdp', {postBody})
}

describe.each([
  ['a new password', resetPassword],
  ['a mailed code', openMail],
  ['Google', openGoogle],
])('whoever comes by %s to an address that somebody else has named', (_, arrive) => {
  const phoneNumber = '+12025550199'

  it('begins anew, and the other one keeps all but the address', () => {
    const other = accounts.add({email, phoneNumber, plainPassword: 'secret'})
    const {refreshToken} = accounts.signIn(other, 'phone')
    arrive()
    expect(other).toMatchObject({email: undefined, password: undefined, phoneNumber})
    expect(accounts.refresh(refreshToken)).not.toBeNull()
    const own = accounts.findByEmail(email)!
    expect([own.emailVerified, own.phoneNumber]).toEqual([true, undefined])
    // From then on the account is theirs, with every way into it.
    accounts.update(own, {phoneNumber: '+12025550198'})
    arrive()
    expect(accounts.findByEmail(email)).toBe(own)
    expect(own.phoneNumber).toBe('+12025550198')
  })

  it('finds nothing of whoever had no proof of their own', () => {
    const account = accounts.add({displayName: 'Mallory', email, plainPassword: 'secret'})
    const {userId} = account
    const {refreshToken} = accounts.signIn(account, 'password')
    const settings = {communities: {g1: true}, firstName: 'Mallory', phoneNumber}
    world.database.write({
      [`communityMemberPrivateInfo/g1/${userId}`]: {phoneNumber},
      [`userDevices/${userId}/phone`]: {notificationToken: 'token'},
      [`userSettings/${userId}`]: settings,
    })
    arrive()
    expect(accounts.findByEmail(email)).toBe(account)
    expect(accounts.refresh(refreshToken)).toBeNull()
    expect(accounts.hasPassword(account, 'secret')).toBe(false)
    expect(world.database.read(`userDevices/${userId}`)).toBeNull()
    const records = ['communityMemberPrivateInfo/g1', 'userProfiles', 'userSettings']
    const left = JSON.stringify([
      account,
      ...records.map(record => world.database.read(`${record}/${userId}`)),
    ])
    for (const told of ['Mallory', phoneNumber]) expect(left).not.toContain(told)
  })
})

it('leaves an account to its owner, who mistypes a new address', () => {
  const owner = accounts.add({email: 'known@example.com', emailVerified: true})
  const {idToken} = accounts.signIn(owner, 'password')
  run('update', {email, idToken})
  openMail()
  expect(accounts.findByEmail(email)).not.toBe(owner)
  expect(owner).toMatchObject({email: 'known@example.com', emailVerified: true})
})

it('takes no new address for confirmed because the one before it was', () => {
  const account = accounts.add({email: 'known@example.com', emailVerified: true})
  const {idToken} = accounts.signIn(account, 'password')
  run('signUp', {email, idToken, password: 'secret'})
  expect(accounts.hasConfirmed(account.userId, email)).toBe(false)
})

it('confirms an address for the account that asked, and for nobody who names it since', () => {
  const account = accounts.add({email})
  const {idToken} = accounts.signIn(account, 'password')
  const ask = () => {
    run('sendOobCode', {idToken, requestType: 'VERIFY_EMAIL'})
    return {oobCode: accounts.mails.at(-1)!.oobCode}
  }
  const late = ask()
  run('update', ask())
  expect(account.emailVerified).toBe(true)
  accounts.update(account, {email: 'new@example.com', emailVerified: false})
  const other = accounts.add({email})
  expect(() => run('update', late)).toThrow('INVALID_OOB_CODE')
  expect(other.emailVerified).toBeUndefined()
})

it('locks an account for whoever guesses its password, and not for its owner', () => {
  accounts.add({email, plainPassword: 'secret'})
  const enter = (password: string, address: string) =>
    run('signInWithPassword', {email, password}, address)
  for (let count = 0; count < 30; count += 1) {
    expect(() => enter('wrong', 'stranger')).toThrow('INVALID_PASSWORD')
  }
  expect(() => enter('secret', 'stranger')).toThrow('TOO_MANY_ATTEMPTS')
  expect(enter('secret', 'home')).toMatchObject({email})
})

it('makes one place no accounts without end', () => {
  const register = (count: number, address: string) =>
    run('signUp', {email: `a${count}@example.com`, password: 'secret'}, address)
  for (let count = 0; count < 300; count += 1) register(count, 'factory')
  expect(() => register(300, 'factory')).toThrow('TOO_MANY_ATTEMPTS')
  expect(register(301, 'home')).toMatchObject({email: 'a301@example.com'})
})

it.each([
  [false, 'Text to +819012345678: your code is '],
  [true, 'Text to +819012345678: 認証コードは'],
])('sends a code in the language of the app that asks (Japanese: %s)', (isJapanese, begin) => {
  const body = {phoneNumber: '+819012345678'}
  runSignIn('sendVerificationCode', {body, isJapanese, world})
  expect(printed.at(-1)).toContain(begin)
})
