import {Addresses} from '../../../components/src/config/settings.ts'
import {isEmailAddress} from '../../../components/src/model/auth/isEmailAddress.ts'
import {normalizePhoneNumber} from '../../../components/src/model/auth/phoneVerification/number/normalizePhoneNumber.ts'
import {newId} from '../ids.ts'
import {deleteUserData} from '../leaving/deleteUserData.ts'
import type {SharedLimitName} from '../limits.ts'
import {inLanguage, readsJapanese, type BilingualText} from '../records/readerLanguage.ts'
import type {World} from '../World.ts'
import {isSamplePhoneNumber} from '../samples/samplePeople.ts'
import {
  decodeToken,
  isFresh,
  hasRecentSignIn,
  listConfirmedAddresses,
  newCode,
  sampleCode,
} from './Accounts.ts'
import type {Account, Identity} from './Accounts.ts'
import {normalizeEmail} from './normalizeEmail.ts'

/** An error with a code that Firebase clients know, such as "EMAIL_EXISTS". */
export class SignInError extends Error {}

type Request = {
  /** the client's IP address */
  address?: string
  /** whether the app is set to Japanese */
  isJapanese?: boolean
  world: World
  body: Record<string, unknown>
}
type Operation = (request: Request) => Record<string, unknown>

/** Enough for tokens, the longest texts in sign-in requests. */
const maxTextLength = 10_000

const text = (body: Record<string, unknown>, field: string) => {
  const value = body[field]
  return typeof value === 'string' && value.length <= maxTextLength ? value : ''
}

const refuse = (message: string): never => {
  throw new SignInError(message)
}

const requireAccount = ({body, world}: Request): Account => {
  const person = world.accounts.readIdToken(text(body, 'idToken'))
  if (!person) return refuse('INVALID_ID_TOKEN')
  const account = world.accounts.get(person.userId)
  if (!account) return refuse('USER_NOT_FOUND')
  if (world.accounts.isSignedOut(person)) return refuse('TOKEN_EXPIRED')
  return account.isDisabled ? refuse('USER_DISABLED') : account
}

/** The signed-in account, if the request adds a sign-in method to it. */
const findLinkingAccount = (request: Request) =>
  text(request.body, 'idToken') === '' ? undefined : requireAccount(request)

const requireRecentSignIn = ({body, world}: Request) => {
  if (!hasRecentSignIn(world.accounts.readIdToken(text(body, 'idToken')))) {
    refuse('CREDENTIAL_TOO_OLD_LOGIN_AGAIN')
  }
}

/** Anonymous accounts have none. */
const hasSignInMethod = ({email, identities, phoneNumber}: Account) =>
  email !== undefined || phoneNumber !== undefined || identities.length > 0

const requireValidEmail = (email: string) =>
  isEmailAddress(normalizeEmail(email)) ? normalizeEmail(email) : refuse('INVALID_EMAIL')

const tooManyAttempts = 'TOO_MANY_ATTEMPTS_TRY_LATER'

/** Limits the codes per sender and per recipient. */
const limitSentCodes = (
  {address = '', world}: Request,
  name: SharedLimitName,
  recipient: string,
) => {
  const {rateLimiter} = world
  const isAllowed =
    rateLimiter.consume('sentCodes', address) && rateLimiter.consumeShared(name, recipient, address)
  if (!isAllowed) refuse(tooManyAttempts)
}

const requireValidPassword = (password: string) =>
  password.length >= 6
    ? password
    : refuse('WEAK_PASSWORD : Password should be at least 6 characters')

const signIn = (world: World, account: Account, provider: string) =>
  account.isDisabled ? refuse('USER_DISABLED') : world.accounts.signIn(account, provider)

/** Keeps the session's sign-in time, because adding a sign-in method doesn't prove the user's identity. */
const renewTokens = ({body, world}: Request) =>
  world.accounts.renew(text(body, 'idToken')) ?? refuse('TOKEN_EXPIRED')

/** Lists "password", which includes codes by e-mail, unless the address only comes from Google or Apple. */
const providers = (account: Account) => [
  ...(account.phoneNumber
    ? [{phoneNumber: account.phoneNumber, providerId: 'phone', rawId: account.phoneNumber}]
    : []),
  ...(account.email &&
  (account.password || account.identities.every(({email}) => email !== account.email))
    ? [{email: account.email, providerId: 'password', rawId: account.email}]
    : []),
  ...account.identities.map(identity => ({...identity, federatedId: identity.rawId})),
]

const describe = (account: Account) => ({
  createdAt: String(account.createdAt),
  disabled: account.isDisabled ?? false,
  displayName: account.displayName,
  email: account.email,
  emailVerified: account.email !== undefined,
  lastLoginAt: String(account.lastLoginAt),
  localId: account.userId,
  passwordHash: account.password ? 'hidden' : undefined,
  phoneNumber: account.phoneNumber,
  photoUrl: account.photoUrl,
  providerUserInfo: providers(account),
})

/**
 * Returns the requested e-mail address if the account has verified it. New addresses are verified with
 * `verifyEmailDomain`.
 */
const requireOwnEmail = ({accounts}: World, account: Account, text: string) => {
  const email = requireValidEmail(text)
  if ((account.email ?? account.confirmedEmail) !== email) return refuse('OPERATION_NOT_ALLOWED')
  return (accounts.findByEmail(email) ?? account) === account ? email : refuse('EMAIL_EXISTS')
}

/** Sends an e-mail with a code or a link. The link opens `/emulator/action` in this process. */
export function sendAccountMail(
  world: World,
  mail: {
    email: string
    isJapanese?: boolean
    requestType: string
    /** identifies the device that waits for the link; without it, the e-mail only has a code */
    secret?: string
    verificationCode?: string
  },
) {
  const oobCode = newId(30)
  const link = new URL('/emulator/action', world.origin)
  link.searchParams.set('mode', mail.requestType === 'EMAIL_SIGNIN' ? 'signIn' : 'resetPassword')
  link.searchParams.set('oobCode', oobCode)
  link.searchParams.set('apiKey', 'local')
  link.searchParams.set('lang', mail.isJapanese ? 'ja' : 'en')
  if (mail.secret) link.searchParams.set('secret', mail.secret)
  const sent = {
    email: mail.email.toLowerCase(),
    oobCode,
    oobLink: link.href,
    requestType: mail.requestType,
    sentAt: Date.now(),
    verificationCode: mail.verificationCode,
  }
  world.accounts.storeSentMail(sent)
  const {isJapanese = false, requestType, verificationCode: code} = mail
  // A mistyped address can belong to somebody else, so the texts explain what the code or link is for.
  const ignoreNote = 'If you didn’t ask for it, just ignore this e-mail.'
  const japaneseIgnoreNote = 'お心当たりがない場合は、このメールを無視してください。'
  const signIn: BilingualText = [
    `Your Zorvi code is ${code}. You can also sign in with this link: ${link.href}`,
    `Zorviの認証コードは${code}です。次のリンクからもログインできます： ${link.href}`,
  ]
  const confirm: BilingualText = [
    `Your Zorvi code is ${code}. Enter it in Zorvi to confirm this address. ${ignoreNote}`,
    `Zorviの認証コードは${code}です。Zorviで入力すると、このメールアドレスの確認が完了します。${japaneseIgnoreNote}`,
  ]
  const signInByLink: BilingualText = [
    `Sign in to Zorvi with this link: ${link.href}\n${ignoreNote}`,
    `次のリンクからZorviにログインできます： ${link.href}\n${japaneseIgnoreNote}`,
  ]
  const newPassword: BilingualText = [
    `Choose a new password for Zorvi: ${link.href}\n${ignoreNote} Your password stays the same.`,
    `次のリンクから、Zorviの新しいパスワードを設定できます： ${link.href}\n${japaneseIgnoreNote}パスワードは変わりません。`,
  ]
  const withoutCode = requestType === 'PASSWORD_RESET' ? newPassword : signInByLink
  const withCode = mail.secret ? signIn : confirm
  world.sendMail(mail.email, inLanguage(code ? withCode : withoutCode, isJapanese))
  return sent
}

const findMail = (world: World, code: string, requestType: string) =>
  world.accounts.mails.find(
    sent => sent.oobCode === code && sent.requestType === requestType && isFresh(sent),
  ) ?? refuse('INVALID_OOB_CODE')

const readIdentity = (postBody: string): Identity => {
  const form = new URLSearchParams(postBody)
  const providerId = form.get('providerId') ?? ''
  const claims = decodeToken(form.get('id_token') ?? form.get('access_token') ?? '')
  if (providerId === '' || !claims || typeof claims.sub !== 'string' || claims.sub === '') {
    return refuse('INVALID_IDP_RESPONSE : The credential is not a token')
  }
  // Apple sends the boolean as a string.
  const isVerified = String(claims.email_verified) !== 'false'
  return {
    displayName: text(claims, 'name') || undefined,
    email: isVerified ? text(claims, 'email').toLowerCase() || undefined : undefined,
    providerId,
    rawId: claims.sub,
  }
}

const changeAccount: Operation = request => {
  const {body, world} = request
  const account = requireAccount(request)
  const password = text(body, 'password')
  const isNewLogin = password !== '' || text(body, 'email') !== ''
  const removed = Array.isArray(body.deleteProvider) ? body.deleteProvider : []
  if (isNewLogin || removed.length > 0) requireRecentSignIn(request)
  const changes: Partial<Account> = {}
  if (text(body, 'email') !== '')
    changes.email = requireOwnEmail(world, account, text(body, 'email'))
  if (typeof body.displayName === 'string') changes.displayName = body.displayName
  if (typeof body.photoUrl === 'string') changes.photoUrl = body.photoUrl
  if (removed.includes('phone')) changes.phoneNumber = undefined
  changes.identities = account.identities.filter(({providerId}) => !removed.includes(providerId))
  if (removed.includes('password')) {
    changes.password = undefined
    // Other accounts can then use the address, unless it also comes from Google or Apple.
    if (changes.identities.every(({email}) => email !== account.email)) changes.email = undefined
  }
  // Without a sign-in method, the user could never sign in again.
  if (removed.length > 0 && !hasSignInMethod({...account, ...changes})) {
    return refuse('OPERATION_NOT_ALLOWED')
  }
  if (password !== '') requireValidPassword(password)
  world.accounts.update(account, changes)
  if (password !== '') world.accounts.setPassword(account, password)
  if (!isNewLogin) return describe(account)
  return {
    ...describe(account),
    ...world.accounts.endOtherSessions(account, text(body, 'idToken')),
  }
}

/** Notifies the owner, because changing the phone number doesn't require a recent sign-in. */
function notifyOfNewPhoneNumber(world: World, account: Account, former?: string) {
  const {phoneNumber = '', userId} = account
  const isJapanese = readsJapanese(world.database, userId)
  const byText: BilingualText = [
    `You no longer sign in to Zorvi with this number. If it wasn’t you who changed it, please contact Zorvi Support: ${Addresses.support}`,
    `Zorviへのログインに、この電話番号は使われなくなりました。お心当たりがない場合は、Zorviサポート（${Addresses.support}）までご連絡ください。`,
  ]
  const byMail: BilingualText = former
    ? [
        `You now sign in to Zorvi with the phone number ${phoneNumber}, no longer with ${former}. If it wasn’t you who changed it, please contact Zorvi Support: ${Addresses.support}`,
        `Zorviへのログインには、${former}の代わりに${phoneNumber}を使うようになりました。お心当たりがない場合は、Zorviサポート（${Addresses.support}）までご連絡ください。`,
      ]
    : [
        `You can now sign in to Zorvi with the phone number ${phoneNumber}, too. If it wasn’t you who added it, please contact Zorvi Support: ${Addresses.support}`,
        `電話番号${phoneNumber}でもZorviにログインできるようになりました。お心当たりがない場合は、Zorviサポート（${Addresses.support}）までご連絡ください。`,
      ]
  if (former) world.sendText(former, inLanguage(byText, isJapanese))
  for (const address of listConfirmedAddresses(account)) {
    if (address !== phoneNumber) world.sendMail(address, inLanguage(byMail, isJapanese))
  }
}

const operations: Record<string, Operation> = {
  createAuthUri: ({address = '', body, world}) => {
    const email = requireValidEmail(text(body, 'identifier'))
    if (!world.rateLimiter.consume('knownAddresses', address)) return refuse(tooManyAttempts)
    const account = world.accounts.findByEmail(email)
    const methods = account
      ? [
          ...(account.password ? ['password'] : []),
          ...account.identities.map(({providerId}) => providerId),
          'emailLink',
        ]
      : []
    return {
      allProviders: methods,
      kind: 'identitytoolkit#CreateAuthUriResponse',
      registered: account !== undefined,
      signinMethods: methods,
    }
  },

  delete: request => {
    // Also deletes the user's data, because nobody could request that without the account.
    deleteUserData(request.world, requireAccount(request).userId)
    return {}
  },

  lookup: request => ({users: [describe(requireAccount(request))]}),

  resetPassword: ({body, world}) => {
    const newPassword = text(body, 'newPassword')
    const code = text(body, 'oobCode')
    if (newPassword === '') {
      const mail = world.accounts.mails.find(mail => mail.oobCode === code)
      return mail ? {email: mail.email, requestType: mail.requestType} : refuse('INVALID_OOB_CODE')
    }
    requireValidPassword(newPassword)
    const sent = findMail(world, code, 'PASSWORD_RESET')
    world.accounts.deleteSentMail(sent)
    const {email, requestType} = sent
    const account = world.accounts.findByEmail(email)
    if (!account) return refuse('USER_NOT_FOUND')
    world.accounts.setPassword(account, newPassword)
    world.rateLimiter.resetShared('wrongPasswords', account.userId)
    world.accounts.endSessions(account)
    return {email, requestType}
  },

  /** Firebase also asks Apple to end the app's access to the user's Apple Account. */
  revokeToken: request => {
    requireAccount(request)
    return {}
  },

  sendOobCode: request => {
    const {body, world} = request
    const requestType = text(body, 'requestType')
    if (!['EMAIL_SIGNIN', 'PASSWORD_RESET'].includes(requestType)) {
      return refuse('INVALID_REQ_TYPE')
    }
    const email = requireValidEmail(text(body, 'email'))
    limitSentCodes(request, requestType === 'EMAIL_SIGNIN' ? 'codeMails' : 'otherMails', email)
    if (requestType === 'PASSWORD_RESET' && !world.accounts.findByEmail(email)) {
      return refuse('EMAIL_NOT_FOUND')
    }
    sendAccountMail(world, {email, isJapanese: request.isJapanese, requestType})
    return {email}
  },

  sendVerificationCode: request => {
    const {body, world} = request
    const phoneNumber = normalizePhoneNumber(text(body, 'phoneNumber'))
    if (!/^\+[1-9]\d{6,14}$/.test(phoneNumber)) return refuse('INVALID_PHONE_NUMBER')
    // The code of sample phone numbers is fixed.
    const isSample = isSamplePhoneNumber(phoneNumber)
    if (!isSample) limitSentCodes(request, 'codeTexts', phoneNumber)
    const code = isSample ? sampleCode : newCode()
    const sessionInfo = newId(30)
    world.accounts.storeSentText({
      code,
      phoneNumber,
      sentAt: Date.now(),
      sessionInfo,
      wrongCodes: 0,
    })
    const message: BilingualText = [`Your Zorvi code is ${code}`, `Zorviの認証コードは${code}です`]
    world.sendText(phoneNumber, inLanguage(message, request.isJapanese === true))
    return {sessionInfo}
  },

  signInWithCustomToken: ({body, world}) => {
    const claims = decodeToken(text(body, 'token'))
    const userId = claims && (text(claims, 'uid') || text(claims, 'sub'))
    if (!claims || !userId) return refuse('INVALID_CUSTOM_TOKEN')
    const existing = world.accounts.get(userId)
    const account = existing ?? world.accounts.add({userId})
    if (typeof claims.claims === 'object' && claims.claims !== null) {
      world.accounts.update(account, {claims: {...account.claims, ...claims.claims}})
    }
    return {...signIn(world, account, 'custom'), isNewUser: !existing}
  },

  signInWithEmailLink: ({body, world}) => {
    // The link proves access to the mailbox, but not to the account that it would be added to.
    if (text(body, 'idToken') !== '') return refuse('OPERATION_NOT_ALLOWED')
    const email = requireValidEmail(text(body, 'email'))
    const sent = findMail(world, text(body, 'oobCode'), 'EMAIL_SIGNIN')
    if (sent.email !== email) return refuse('INVALID_EMAIL')
    world.accounts.deleteSentMail(sent)
    const existing = world.accounts.findByEmail(email)
    const account = existing ?? world.accounts.add({email})
    return {...signIn(world, account, 'password'), email, isNewUser: !existing}
  },

  signInWithIdp: request => {
    const {body, world} = request
    const identity = readIdentity(text(body, 'postBody'))
    const {displayName, email, providerId, rawId} = identity
    const current = findLinkingAccount(request)
    const isAddition = current !== undefined && hasSignInMethod(current)
    if (isAddition) requireRecentSignIn(request)
    const owner = world.accounts.findByIdentity(providerId, rawId)
    if (current && owner && owner !== current) return refuse('FEDERATED_USER_ID_ALREADY_LINKED')
    const existing = current ?? owner ?? (email ? world.accounts.findByEmail(email) : undefined)
    const account = existing ?? world.accounts.add({displayName, email})
    if (!owner) {
      const identities = [...account.identities, identity]
      world.accounts.update(account, {
        displayName: account.displayName ?? displayName,
        identities,
      })
    }
    return {
      ...(isAddition ? renewTokens(request) : signIn(world, account, providerId)),
      displayName,
      email,
      federatedId: rawId,
      isNewUser: !existing,
      providerId,
      rawUserInfo: JSON.stringify({email, id: rawId, name: displayName}),
    }
  },

  signInWithPassword: ({address = '', body, world}) => {
    const email = requireValidEmail(text(body, 'email'))
    // Also limits attempts with one password on many accounts.
    if (world.rateLimiter.isExhausted('failedSignIns', address)) return refuse(tooManyAttempts)
    const account = world.accounts.findByEmail(email)
    if (!account) {
      world.rateLimiter.consume('failedSignIns', address)
      return refuse('EMAIL_NOT_FOUND')
    }
    // Resetting the password by e-mail unlocks the account.
    if (world.rateLimiter.isSharedExhausted('wrongPasswords', account.userId, address))
      return refuse(tooManyAttempts)
    if (!world.accounts.hasPassword(account, text(body, 'password'))) {
      world.rateLimiter.consume('failedSignIns', address)
      world.rateLimiter.consumeShared('wrongPasswords', account.userId, address)
      return refuse('INVALID_PASSWORD')
    }
    return {...signIn(world, account, 'password'), email: account.email, registered: true}
  },

  signInWithPhoneNumber: request => {
    const {body, world} = request
    const proof = text(body, 'temporaryProof')
    const sent = world.accounts.texts.find(
      message =>
        isFresh(message) &&
        (proof ? message.proof === proof : message.sessionInfo === text(body, 'sessionInfo')),
    )
    if (!sent) return refuse(proof ? 'INVALID_TEMPORARY_PROOF' : 'INVALID_SESSION_INFO')
    const {phoneNumber} = sent
    if (!proof && !world.rateLimiter.mayTryCode(phoneNumber, sent.wrongCodes)) {
      return refuse('SESSION_EXPIRED')
    }
    if (!proof && sent.code !== text(body, 'code')) {
      world.accounts.updateSentText(sent, {wrongCodes: sent.wrongCodes + 1})
      world.rateLimiter.consume('wrongCodes', phoneNumber)
      return refuse('INVALID_CODE')
    }
    const current = findLinkingAccount(request)
    const owner = world.accounts.findByPhoneNumber(phoneNumber)
    if (current && owner && owner !== current) {
      const temporaryProof = sent.proof ?? newId(30)
      world.accounts.updateSentText(sent, {proof: temporaryProof})
      return {phoneNumber, temporaryProof}
    }
    if (!owner && body.operation === 'REAUTH') return refuse('USER_NOT_FOUND')
    world.accounts.deleteSentText(sent)
    const existing = current ?? owner
    const account = existing ?? world.accounts.add({phoneNumber})
    const isAddition = current !== undefined && hasSignInMethod(current)
    const former = account.phoneNumber
    world.accounts.update(account, {phoneNumber})
    if (isAddition && former !== phoneNumber) notifyOfNewPhoneNumber(world, account, former)
    const tokens = isAddition ? renewTokens(request) : signIn(world, account, 'phone')
    return {...tokens, isNewUser: !existing, phoneNumber}
  },

  signUp: request => {
    const {body, world} = request
    const kind = 'identitytoolkit#SignupNewUserResponse'
    // A signed-in user adds a password to their e-mail address.
    if (text(body, 'idToken') !== '') return {...changeAccount(request), kind}
    // Requires a sign-in method that verifies the address, because users can enter any address.
    if (text(body, 'email') !== '') return refuse('OPERATION_NOT_ALLOWED')
    return {...signIn(world, world.accounts.add({}), 'anonymous'), kind}
  },

  update: changeAccount,
}

export function runSignIn(name: string, request: Request) {
  const operation = Object.hasOwn(operations, name) ? operations[name] : undefined
  if (!operation) return refuse('OPERATION_NOT_ALLOWED')
  const {accounts, journal} = request.world
  const userId = accounts.findPerson(text(request.body, 'idToken'))?.userId
  return journal.runTransaction(() => operation(request), userId)
}

export function refreshTokens(world: World, form: URLSearchParams) {
  const session = world.accounts.refresh(form.get('refresh_token') ?? '')
  // Clients sign out on this error; on any other, they try again.
  if (!session) return refuse('USER_NOT_FOUND')
  return {
    access_token: session.idToken,
    expires_in: session.expiresIn,
    id_token: session.idToken,
    project_id: world.accounts.projectId,
    refresh_token: session.refreshToken,
    token_type: 'Bearer',
    user_id: session.localId,
  }
}
