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

it('leaves whoever resets their password alone in an account that others had made', () => {
  const identities = [{providerId: 'google.com', rawId: 'g1'}]
  const account = accounts.add({email, identities, phoneNumber: '+12025550199'})
  const {refreshToken} = accounts.signIn(account, 'phone')
  resetPassword()
  expect(account).toMatchObject({emailVerified: true, identities: [], phoneNumber: undefined})
  expect(accounts.refresh(refreshToken)).toBeNull()
  // From then on the ways into it are the owner's own.
  accounts.update(account, {phoneNumber: '+12025550198'})
  resetPassword()
  expect(account.phoneNumber).toBe('+12025550198')
  expect(run('signInWithPassword', {email, password: 'chosen-by-mail'})).toMatchObject({email})
})

it('takes no new address for confirmed because the one before it was', () => {
  const account = accounts.add({email: 'known@example.com', emailVerified: true})
  const {idToken} = accounts.signIn(account, 'password')
  run('signUp', {email, idToken, password: 'secret'})
  expect(accounts.hasConfirmed(account.userId, email)).toBe(false)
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
