import {Addresses} from '../../../components/src/config/settings.ts'
import {isEmailAddress} from '../../../components/src/model/auth/isEmailAddress.ts'
import {normalizePhoneNumber} from '../../../components/src/model/auth/phoneVerification/number/normalizePhoneNumber.ts'
import {FunctionError} from '../FunctionError.ts'
import {inLanguage, type BilingualText} from '../records/readerLanguage.ts'
import {hasRecentSignIn, newCode, sampleCode} from '../signIn/Accounts.ts'
import type {Account} from '../signIn/Accounts.ts'
import {
  attemptPath,
  deliverSignInLink,
  deleteOtherSignInAttempts,
  isOpen,
  readAttempt,
} from '../signIn/signInAttempts.ts'
import type {SignInAttempt} from '../signIn/signInAttempts.ts'
import {sendAccountMail} from '../signIn/signInServer.ts'
import {normalizeEmail} from '../signIn/normalizeEmail.ts'
import {isSampleEmail} from '../samples/samplePeople.ts'
import {createRateLimitError, enforceLimit, readId, readText, requirePerson} from './callable.ts'
import type {Call, Callables, Payload} from './callable.ts'

const usesJapanese = ({app}: Call) => readText(app, 'locale').startsWith('ja')

const requireAttempt = (payload: Payload, {world}: Call) => {
  const attempt = readAttempt(world, readText(payload, 'secret'))
  const email = normalizeEmail(readText(payload, 'email'))
  if (!attempt || !isOpen(attempt) || attempt.email !== email) {
    throw new FunctionError('not-found', 'There is no pending sign-in for this address')
  }
  return attempt
}

function requireCode(
  payload: Payload,
  {world}: Call,
  {email, verificationCode, wrongCodes = 0}: SignInAttempt,
) {
  if (!world.rateLimiter.mayTryCode(email, wrongCodes)) {
    throw new FunctionError('resource-exhausted', 'Too many wrong codes: ask for a new mail')
  }
  if (verificationCode !== readText(payload, 'verificationCode').trim()) {
    const path = `${attemptPath(readText(payload, 'secret'))}/wrongCodes`
    world.database.write({[path]: wrongCodes + 1})
    world.rateLimiter.consume('wrongCodes', email)
    throw new FunctionError('invalid-argument', 'The code does not match')
  }
}

function requireLoginChangeAllowed(call: Call, email: string) {
  const person = requirePerson(call)
  if (!hasRecentSignIn(person)) {
    throw new FunctionError('failed-precondition', 'Sign in again first')
  }
  requireUnusedEmail(call, email, person.userId)
}

function requireUnusedEmail({world}: Call, email: string, userId: string) {
  if ((world.accounts.findByEmail(email)?.userId ?? userId) !== userId) {
    throw new FunctionError('already-exists', 'Another account uses this e-mail address')
  }
}

/** Addresses that Apple generates for one person and one app, and never reassigns. */
const isHiddenAddress = (email: string) => email.endsWith('@privaterelay.appleid.com')

const providerNames: Record<string, string> = {'apple.com': 'Apple', 'google.com': 'Google'}

/**
 * Changes the address that an account signs in with. Ends all other sessions and notifies the former
 * address. Removes Google and Apple logins of the former address, because a later owner of the mailbox could
 * use them. Returns their names.
 */
function changeLogin(call: Call, account: Account, email: string): string[] {
  const {claims, userId} = requirePerson(call)
  const {accounts, database, sendMail} = call.world
  requireUnusedEmail(call, email, userId)
  const formerEmail = account.email
  database.write({[`userSettings/${userId}/email`]: email})
  if (formerEmail === email) return []
  const removedIdentities = account.identities.filter(
    identity => formerEmail && identity.email === formerEmail && !isHiddenAddress(formerEmail),
  )
  const identities = account.identities.filter(identity => !removedIdentities.includes(identity))
  accounts.update(account, {confirmedEmail: undefined, email, identities})
  accounts.endSessions(account, readText(claims, 'sid'))
  if (!formerEmail) return []
  const names = [
    ...new Set(removedIdentities.map(({providerId}) => providerNames[providerId] ?? providerId)),
  ]
  const loginNote: BilingualText = names.length
    ? [
        ` ${names.join(' and ')} under this address no longer opens your account either.`,
        `このアドレスの${names.join('や')}アカウントでも、ログインできなくなりました。`,
      ]
    : ['', '']
  const notice: BilingualText = [
    `You now sign in to Zorvi with ${email}, no longer with this address.${loginNote[0]} If it wasn’t you who changed it, please contact Zorvi Support: ${Addresses.support}`,
    `Zorviへのログインには、このアドレスの代わりに${email}を使うようになりました。${loginNote[1]}お心当たりがない場合は、Zorviサポート（${Addresses.support}）までご連絡ください。`,
  ]
  sendMail(formerEmail, inLanguage(notice, usesJapanese(call)))
  return names
}

/** Limits mails that users request to any address, not only their own. */
function enforceMailLimits(call: Call, name: 'codeMails' | 'otherMails', email: string) {
  const {address = '', world} = call
  enforceLimit(call, 'sentCodes', {key: address})
  if (!world.rateLimiter.consumeShared(name, email, address)) throw createRateLimitError()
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
    const email = normalizeEmail(readText(payload, 'email'))
    enforceMailLimits(call, 'otherMails', email)
    // The response doesn't reveal whether an account with this address exists.
    if (world.accounts.findByEmail(email)) {
      sendAccountMail(world, {
        email,
        isJapanese: usesJapanese(call),
        requestType: 'PASSWORD_RESET',
      })
    }
    return null
  },

  sendSignInCodeEmail: (payload, call) => {
    const {person, world} = call
    if (!person) throw new FunctionError('unauthenticated', 'Sign in anonymously first')
    const secret = readId(payload, 'secret')
    const email = normalizeEmail(readText(payload, 'email'))
    if (!isEmailAddress(email)) {
      throw new FunctionError('invalid-argument', 'The e-mail address is invalid')
    }
    // Sample accounts have a fixed code.
    const isSample = isSampleEmail(email)
    if (!isSample) enforceMailLimits(call, 'codeMails', email)
    const isNewLogin = payload.isNewLogin === true
    if (isNewLogin) requireLoginChangeAllowed(call, email)
    const verificationCode = isSample ? sampleCode : newCode()
    deleteOtherSignInAttempts(world, email, person.userId)
    const mail = sendAccountMail(world, {
      email,
      isJapanese: usesJapanese(call),
      requestType: 'EMAIL_SIGNIN',
      // Signed-in users have to enter the code: a link would work for anybody who reads the mail.
      secret: person.isAnonymous ? secret : undefined,
      verificationCode,
    })
    const attempt: SignInAttempt = {
      createdAt: Date.now(),
      email,
      isNewLogin,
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

  /** Completes a sign-in by e-mail, or confirms an address of a signed-in user. */
  verifyEmailDomain: (payload, call) => {
    const {userId} = requirePerson(call)
    const attempt = requireAttempt(payload, call)
    const {accounts, database} = call.world
    const account = accounts.get(userId)
    // The user has just signed in with this address, or repeats the call after a lost response.
    const isCurrentLogin = account?.email === attempt.email
    if (!isCurrentLogin) {
      if (attempt.userId !== userId) {
        throw new FunctionError('permission-denied', 'The code was sent for another account')
      }
      requireCode(payload, call, attempt)
    }
    const closedLogins =
      account && attempt.isNewLogin ? changeLogin(call, account, attempt.email) : []
    if (account && !attempt.isNewLogin && !isCurrentLogin) {
      accounts.update(account, {confirmedEmail: attempt.email})
    }
    const secret = readText(payload, 'secret')
    database.write({[`auth/pendingEmailVerificationByUser/${attempt.userId}/${secret}`]: null})
    return {closedLogins}
  },
} satisfies Callables

export const authFetchTypes = {
  accountExists: (payload, call) => {
    enforceLimit(call, 'knownNumbers')
    const phoneNumber = normalizePhoneNumber(readText(payload, 'phoneNumber'))
    return {accountExists: call.world.accounts.findByPhoneNumber(phoneNumber) !== undefined}
  },
  authPreflight: payload => ({authorized: readText(payload, 'phoneNumber') !== ''}),
} satisfies Callables
