import {isEmailAddress} from '../../../components/src/model/auth/isEmailAddress.ts'
import {onePhoneNumber} from '../../../components/src/model/auth/phoneVerification/number/onePhoneNumber.ts'
import {FunctionError} from '../FunctionError.ts'
import {newCode, sampleCode} from '../signIn/Accounts.ts'
import {
  attemptPath,
  deliverSignInLink,
  forgetAttempts,
  isOpen,
  readAttempt,
} from '../signIn/signInAttempts.ts'
import type {SignInAttempt} from '../signIn/signInAttempts.ts'
import {sendAccountMail} from '../signIn/signInServer.ts'
import {isSampleEmail} from '../world/samplePeople.ts'
import {askedTooOften, countUse, readId, readText, requirePerson} from './callable.ts'
import type {Call, Callables, Payload} from './callable.ts'

const speaksJapanese = ({app}: Call) => readText(app, 'locale').startsWith('ja')

const requireAttempt = (payload: Payload, {world}: Call) => {
  const attempt = readAttempt(world, readText(payload, 'secret'))
  const email = readText(payload, 'email').toLowerCase()
  if (!attempt || !isOpen(attempt) || attempt.email !== email) {
    throw new FunctionError('not-found', 'No sign-in by e-mail waits for this')
  }
  return attempt
}

function requireCode(
  payload: Payload,
  {world}: Call,
  {email, verificationCode, wrongCodes = 0}: SignInAttempt,
) {
  if (!world.uses.mayTryCode(email, wrongCodes)) {
    throw new FunctionError('resource-exhausted', 'Too many wrong codes: ask for a new mail')
  }
  if (verificationCode !== readText(payload, 'verificationCode').trim()) {
    const path = `${attemptPath(readText(payload, 'secret'))}/wrongCodes`
    world.database.write({[path]: wrongCodes + 1})
    world.uses.take('wrongCodes', email)
    throw new FunctionError('invalid-argument', 'The code does not match')
  }
}

/** A mail with a code or a link to an address, which need not be the caller's own. */
function countMail(call: Call, name: 'codeMails' | 'otherMails', email: string) {
  const {address = '', world} = call
  countUse(call, 'sentCodes', {whom: address})
  if (!world.uses.takeShare(name, email, address)) throw askedTooOften()
}

export const authFunctions = {
  'auth-userSignedOut': (payload, call) => {
    const {userId} = requirePerson(call)
    const deviceId = readId(payload, 'deviceId')
    call.world.database.write({[`userDevices/${userId}/${deviceId}`]: null})
    return null
  },

  sendResetPasswordEmail: (payload, call) => {
    const {world} = call
    const email = readText(payload, 'email').toLowerCase()
    countMail(call, 'otherMails', email)
    // Whether the address is known stays between the mail and its reader.
    if (world.accounts.findByEmail(email)) {
      sendAccountMail(world, {
        email,
        isJapanese: speaksJapanese(call),
        requestType: 'PASSWORD_RESET',
      })
    }
    return null
  },

  sendSignInCodeEmail: (payload, call) => {
    const {person, world} = call
    if (!person) throw new FunctionError('unauthenticated', 'Sign in anonymously first')
    const secret = readId(payload, 'secret')
    const email = readText(payload, 'email').toLowerCase()
    if (!isEmailAddress(email)) {
      throw new FunctionError('invalid-argument', 'The e-mail address is invalid')
    }
    // Everybody knows the code of the sample people.
    const isSample = isSampleEmail(email)
    if (!isSample) countMail(call, 'codeMails', email)
    const verificationCode = isSample ? sampleCode : newCode()
    forgetAttempts(world, email, person.userId)
    const mail = sendAccountMail(world, {
      email,
      isJapanese: speaksJapanese(call),
      requestType: 'EMAIL_SIGNIN',
      secret,
      verificationCode,
    })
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
    requireCode(payload, call, attempt)
    return attempt.signInLink
  },

  signInLinkOpened: (payload, {world}) =>
    deliverSignInLink(world, readText(payload, 'secret'), readText(payload, 'signInLink')),

  /** The last step of a sign-in by e-mail, or of somebody signed in who shows that a mail reaches them. */
  verifyEmailDomain: (payload, call) => {
    const {userId} = requirePerson(call)
    const attempt = requireAttempt(payload, call)
    const {accounts, database} = call.world
    const secret = readText(payload, 'secret')
    const opened = `auth/pendingEmailVerificationByUser/${attempt.userId}/${secret}`
    const account = accounts.get(userId)
    if (!account?.emailVerified || account.email !== attempt.email) {
      if (attempt.userId !== userId) {
        throw new FunctionError('permission-denied', 'The address belongs to another account')
      }
      if (!database.read(opened)) requireCode(payload, call, attempt)
    }
    if (account) accounts.update(account, {confirmedEmail: attempt.email})
    database.write({[opened]: null})
    return null
  },
} satisfies Callables

export const authFetchTypes = {
  accountExists: (payload, call) => {
    countUse(call, 'knownNumbers')
    const phoneNumber = onePhoneNumber(readText(payload, 'phoneNumber'))
    return {accountExists: call.world.accounts.findByPhoneNumber(phoneNumber) !== undefined}
  },
  authPreflight: payload => ({authorized: readText(payload, 'phoneNumber') !== ''}),
} satisfies Callables
