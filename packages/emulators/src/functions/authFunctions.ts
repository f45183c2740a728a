import {isValidKey} from '../database/values.ts'
import {HOUR} from '../durations.ts'
import {newCode, sampleCode} from '../signIn/Accounts.ts'
import {sendMail} from '../signIn/signInServer.ts'
import {isSampleEmail} from '../world/samplePeople.ts'
import type {World} from '../World.ts'
import {readId, readText, requirePerson} from './callable.ts'
import type {Call, Callables, Payload} from './callable.ts'
import {FunctionError} from './FunctionError.ts'

const attemptLifetime = HOUR
/** Six digits are quickly guessed by whoever may go on trying. */
const mostWrongCodes = 10

/** One sign-in by e-mail, from the sent mail to its end; out of the app's reach. */
type SignInAttempt = {
  createdAt: number
  email: string
  signInLink: string
  userId: string
  verificationCode: string
  wrongCodes?: number
}

const attemptPath = (secret: string) => `auth/signInAttempts/${secret}`

const readAttempt = (world: World, secret: string) =>
  isValidKey(secret) ? world.database.read<SignInAttempt>(attemptPath(secret)) : null

const isOpen = ({createdAt}: SignInAttempt) => Date.now() - createdAt < attemptLifetime

/** Hands an opened link to the device that waits for it, wherever it was opened. */
export function deliverSignInLink(world: World, secret: string, signInLink: string) {
  const attempt = readAttempt(world, secret)
  if (!attempt || attempt.signInLink !== signInLink) return {error: 'bad-request'}
  if (!isOpen(attempt)) return {error: 'expired'}
  world.database.write({
    [`auth/pendingEmailVerificationByUser/${attempt.userId}/${secret}`]: {signInLink},
  })
  return {}
}

/** Only the newest mail to an address signs in. */
function forgetAttempts({accounts, database}: World, email: string) {
  const attempts = database.read<Record<string, SignInAttempt>>('auth/signInAttempts') ?? {}
  const former = Object.keys(attempts).filter(secret => attempts[secret]?.email === email)
  database.write(Object.fromEntries(former.map(secret => [attemptPath(secret), null])))
  accounts.mails = accounts.mails.filter(
    mail => mail.email !== email || mail.requestType !== 'EMAIL_SIGNIN',
  )
}

const requireAttempt = (payload: Payload, {world}: Call) => {
  const attempt = readAttempt(world, readText(payload, 'secret'))
  const email = readText(payload, 'email').toLowerCase()
  if (!attempt || !isOpen(attempt) || attempt.email !== email) {
    throw new FunctionError('not-found', 'No sign-in by e-mail waits for this')
  }
  return attempt
}

export const authFunctions: Callables = {
  'auth-userSignedOut': (payload, call) => {
    const {userId} = requirePerson(call)
    const deviceId = readId(payload, 'deviceId')
    call.world.database.write({[`userDevices/${userId}/${deviceId}`]: null})
    return null
  },

  sendResetPasswordEmail: (payload, {origin, world}) => {
    const email = readText(payload, 'email')
    // Whether the address is known stays between the mail and its reader.
    if (world.accounts.findByEmail(email)) {
      sendMail({origin, world}, {email, requestType: 'PASSWORD_RESET'})
    }
    return null
  },

  sendSignInCodeEmail: (payload, {origin, person, world}) => {
    if (!person) throw new FunctionError('unauthenticated', 'Sign in anonymously first')
    const secret = readId(payload, 'secret')
    const email = readText(payload, 'email').toLowerCase()
    if (!/^[^\s@]+@[^\s@]+$/.test(email)) {
      throw new FunctionError('invalid-argument', 'The e-mail address is invalid')
    }
    const verificationCode = isSampleEmail(email) ? sampleCode : newCode()
    forgetAttempts(world, email)
    const mail = sendMail(
      {origin, world},
      {email, requestType: 'EMAIL_SIGNIN', secret, verificationCode},
    )
    const attempt: SignInAttempt = {
      createdAt: Date.now(),
      email,
      signInLink: mail.oobLink,
      userId: person.userId,
      verificationCode,
    }
    world.database.write({[attemptPath(secret)]: attempt})
    return null
  },

  signInLinkFromCode: (payload, call) => {
    const attempt = requireAttempt(payload, call)
    const {wrongCodes = 0} = attempt
    if (wrongCodes >= mostWrongCodes) {
      throw new FunctionError('resource-exhausted', 'Too many wrong codes: ask for a new mail')
    }
    if (attempt.verificationCode !== readText(payload, 'verificationCode').trim()) {
      const path = `${attemptPath(readText(payload, 'secret'))}/wrongCodes`
      call.world.database.write({[path]: wrongCodes + 1})
      throw new FunctionError('invalid-argument', 'The code does not match')
    }
    return attempt.signInLink
  },

  signInLinkOpened: (payload, {world}) =>
    deliverSignInLink(world, readText(payload, 'secret'), readText(payload, 'signInLink')),

  verifyEmailDomain: (payload, call) => {
    const person = requirePerson(call)
    const attempt = requireAttempt(payload, call)
    if (person.email !== attempt.email) {
      throw new FunctionError('permission-denied', 'The address belongs to another account')
    }
    const secret = readText(payload, 'secret')
    call.world.database.write({
      [`auth/pendingEmailVerificationByUser/${attempt.userId}/${secret}`]: null,
    })
    return null
  },
}

export const authFetchTypes: Callables = {
  accountExists: (payload, {world}) => {
    // A few calling codes are written with a blank.
    const phoneNumber = readText(payload, 'phoneNumber').replaceAll(' ', '')
    return {accountExists: world.accounts.findByPhoneNumber(phoneNumber) !== undefined}
  },
  authPreflight: payload => ({authorized: readText(payload, 'phoneNumber') !== ''}),
}
