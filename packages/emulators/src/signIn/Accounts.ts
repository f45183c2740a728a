import {randomBytes, randomInt, scryptSync, timingSafeEqual} from 'node:crypto'
import {HOUR, MINUTE} from '../durations.ts'
import {newId} from '../ids.ts'
import {parseJson} from '../json.ts'
import type {Journal} from '../persistence/Journal.ts'
import {PersistentMap} from '../persistence/PersistentMap.ts'
import {normalizeEmail} from './normalizeEmail.ts'

export type Identity = {providerId: string; rawId: string; email?: string; displayName?: string}

export type Account = {
  userId: string
  /** verified, unique, and used to sign in */
  email?: string
  /** verified, but only used for e-mails, not to sign in */
  confirmedEmail?: string
  phoneNumber?: string
  displayName?: string
  photoUrl?: string
  /** salt and hash */
  password?: string
  identities: Identity[]
  claims: Record<string, unknown>
  isDisabled?: boolean
  createdAt: number
  lastLoginAt: number
}

/** The signed-in user of a request, from the ID token. */
export type Person = {
  userId: string
  isAnonymous: boolean
  claims: Record<string, unknown>
  email: string
  phoneNumber: string
}

/** Firebase also requires a sign-in within the last five minutes for sensitive operations. */
const recentSignInPeriod = 5 * MINUTE

/** Required to change sign-in methods: an unlocked phone isn't enough to take over the account. */
export const hasRecentSignIn = (person: Person | null) =>
  Date.now() - Number(person?.claims.auth_time ?? 0) * 1000 <= recentSignInPeriod

type SentText = {
  phoneNumber: string
  /** created after the correct code was entered, and accepted in place of it */
  proof?: string
  sessionInfo: string
  code: string
  sentAt: number
  wrongCodes: number
}

type SentMail = {
  email: string
  requestType: string
  oobCode: string
  oobLink: string
  sentAt: number
  /** the six-digit code of a sign-in e-mail */
  verificationCode?: string
}

type Session = {userId: string; provider: string; signedInAt: number}

/** An account that an earlier version stored, whose e-mail address may be unverified. */
type StoredAccount = Account & {emailVerified?: boolean; signsInByLink?: boolean}

export type AccountsSnapshot = {
  accounts: StoredAccount[]
  endedSessions?: [string, number][]
  sessions: [string, Session][]
  mails: SentMail[]
}

export const sampleCode = '123456'

const codeLifetime = HOUR

/** The same lifetime as Firebase ID tokens. */
const tokenSeconds = 3600

/** Derives the session id, which ID tokens contain, from the start of the secret refresh token. */
const sessionId = (refreshToken: string) => refreshToken.slice(0, 12)

const encodeBase64Json = (value: unknown) =>
  Buffer.from(JSON.stringify(value)).toString('base64url')

/** Returns the payload of a token. Like the official emulator, the back end doesn't sign tokens. */
export function decodeToken(token: string): Record<string, unknown> | null {
  try {
    const text = token.startsWith('{')
      ? token
      : Buffer.from(token.split('.')[1] ?? '', 'base64url').toString()
    const payload = parseJson(text)
    return typeof payload === 'object' && payload !== null ? {...payload} : null
  } catch {
    return null
  }
}

const hashPassword = (password: string, salt = randomBytes(12).toString('hex')) =>
  `${salt}:${scryptSync(password, salt, 32, {N: 1024}).toString('hex')}`

export const newCode = () => String(randomInt(1_000_000)).padStart(6, '0')

export const isFresh = ({sentAt}: {sentAt: number}) => Date.now() - sentAt < codeLifetime

/** Lists the account's verified phone number and e-mail addresses, including those of Google and Apple. */
export const listConfirmedAddresses = ({
  confirmedEmail,
  email,
  identities,
  phoneNumber,
}: Account) => {
  const identityEmails = identities.map(identity => identity.email)
  const addresses = [phoneNumber, email, confirmedEmail, ...identityEmails]
  return [...new Set(addresses.filter(address => address !== undefined))]
}

/**
 * Removes unverified e-mail addresses that earlier versions stored. An account that had verified another one
 * gets that back as its sign-in address, unless another account has it.
 */
function withoutUnverifiedEmails(stored: readonly StoredAccount[]): Account[] {
  const taken = new Set(stored.map(({email, emailVerified}) => emailVerified !== false && email))
  return stored.map(({emailVerified = true, signsInByLink: _, ...account}) => {
    if (emailVerified || !account.email) return account
    const {confirmedEmail} = account
    const isFree = confirmedEmail !== undefined && !taken.has(confirmedEmail)
    if (isFree) taken.add(confirmedEmail)
    return {...account, email: isFree ? confirmedEmail : undefined}
  })
}

type AddressChange = {after: string[]; before: string[]; userId: string}

const textOf = (value: unknown) => (typeof value === 'string' ? value : '')

export class Accounts {
  private readonly journal: Journal
  private readonly accounts: PersistentMap<Account>
  private readonly sessions: PersistentMap<Session>
  /** End times by session id. ID tokens of these sessions are rejected, although they haven't expired. */
  private readonly endedSessions: PersistentMap<number>
  private readonly sentTexts: PersistentMap<SentText>
  private readonly sentMails: PersistentMap<SentMail>
  readonly projectId: string
  /** Called when verified phone numbers or e-mail addresses of an account change. */
  onConfirmedAddressesChanged: (change: AddressChange) => void = () => {}
  /** Called when devices of an account were signed out. A device that stays signed in registers again. */
  onSessionsEnded: (userId: string) => void = () => {}

  constructor(projectId: string, journal: Journal) {
    this.projectId = projectId
    this.journal = journal
    this.accounts = new PersistentMap(journal, 'accounts')
    this.sessions = new PersistentMap(journal, 'sessions')
    this.endedSessions = new PersistentMap(journal, 'endedSessions')
    this.sentTexts = new PersistentMap(journal, 'sentTexts')
    this.sentMails = new PersistentMap(journal, 'sentMails')
  }

  clear() {
    for (const list of [this.accounts, this.sessions, this.endedSessions]) list.clear()
    for (const list of [this.sentTexts, this.sentMails]) list.clear()
  }

  restore({accounts, endedSessions = [], mails, sessions}: AccountsSnapshot) {
    for (const account of accounts) this.accounts.set(account.userId, account)
    for (const [id, since] of endedSessions) this.endedSessions.set(id, since)
    for (const [token, session] of sessions) this.sessions.set(token, session)
    for (const mail of mails) this.sentMails.set(mail.oobCode, mail)
  }

  /** Migrates accounts that an earlier version stored. */
  removeUnverifiedEmails() {
    const stored: StoredAccount[] = this.all()
    if (!stored.some(account => 'emailVerified' in account)) return
    for (const account of withoutUnverifiedEmails(stored))
      this.accounts.set(account.userId, account)
  }

  snapshot(): AccountsSnapshot {
    return {
      accounts: [...this.accounts.values()],
      endedSessions: [...this.endedSessions],
      mails: this.mails,
      sessions: [...this.sessions],
    }
  }

  add(fields: Partial<Account> & {plainPassword?: string}): Account {
    const {plainPassword, ...rest} = fields
    const now = Date.now()
    const account: Account = {
      claims: {},
      createdAt: now,
      identities: [],
      lastLoginAt: now,
      userId: newId(28),
      ...rest,
    }
    if (plainPassword) account.password = hashPassword(plainPassword)
    return this.journal.runTransaction(() => {
      this.accounts.set(account.userId, account)
      this.notifyOfAddressChange(account, [])
      return account
    })
  }

  /** The sent text messages, newest last. */
  get texts() {
    return [...this.sentTexts.values()]
  }

  get mails() {
    return [...this.sentMails.values()]
  }

  /** Also deletes expired codes. Later codes don't invalidate earlier ones. */
  storeSentText(text: SentText) {
    for (const sent of this.texts) if (!isFresh(sent)) this.deleteSentText(sent)
    this.sentTexts.set(text.sessionInfo, text)
  }

  updateSentText({sessionInfo}: SentText, fields: Partial<SentText>) {
    this.sentTexts.change(sessionInfo, fields)
  }

  deleteSentText({sessionInfo}: SentText) {
    this.sentTexts.delete(sessionInfo)
  }

  storeSentMail(mail: SentMail) {
    for (const sent of this.mails) if (!isFresh(sent)) this.deleteSentMail(sent)
    this.sentMails.set(mail.oobCode, mail)
  }

  deleteSentMail({oobCode}: SentMail) {
    this.sentMails.delete(oobCode)
  }

  /** Whether the user has verified the e-mail address. */
  hasConfirmed(userId: string, address: string) {
    const {confirmedEmail, email} = this.accounts.get(userId) ?? {}
    return [email, confirmedEmail].includes(normalizeEmail(address))
  }

  update(account: Account, fields: Partial<Account>) {
    const before = listConfirmedAddresses(account)
    this.journal.runTransaction(() => {
      this.accounts.change(account.userId, fields)
      this.notifyOfAddressChange(account, before)
    })
  }

  private notifyOfAddressChange(account: Account, before: string[]) {
    const after = listConfirmedAddresses(account)
    const {userId} = account
    if (before.join() !== after.join()) this.onConfirmedAddressesChanged({after, before, userId})
  }

  setPassword(account: Account, password: string) {
    this.update(account, {password: hashPassword(password)})
  }

  hasPassword(account: Account, password: string) {
    const [salt] = account.password?.split(':') ?? []
    if (!account.password || !salt) return false
    return timingSafeEqual(Buffer.from(account.password), Buffer.from(hashPassword(password, salt)))
  }

  remove(userId: string) {
    const account = this.accounts.get(userId)
    if (!account) return
    this.journal.runTransaction(() => {
      this.accounts.delete(userId)
      this.endSessions(account)
      this.onConfirmedAddressesChanged({after: [], before: listConfirmedAddresses(account), userId})
    })
  }

  get(userId: string) {
    return this.accounts.get(userId)
  }

  all() {
    return [...this.accounts.values()]
  }

  findByEmail(email: string) {
    const wanted = email.toLowerCase()
    return this.all().find(account => account.email?.toLowerCase() === wanted)
  }

  findByPhoneNumber(phoneNumber: string) {
    return this.all().find(account => account.phoneNumber === phoneNumber)
  }

  findByIdentity(providerId: string, rawId: string) {
    return this.all().find(({identities}) =>
      identities.some(identity => identity.providerId === providerId && identity.rawId === rawId),
    )
  }

  signIn(account: Account, provider: string) {
    const refreshToken = newId(40)
    const signedInAt = Date.now()
    this.journal.runTransaction(() => {
      this.sessions.set(refreshToken, {provider, signedInAt, userId: account.userId})
      this.update(account, {lastLoginAt: signedInAt})
    })
    return this.tokens(account, refreshToken, provider, signedInAt)
  }

  /** Signs all devices out, except the one with the session `keptId`. */
  endSessions({userId}: Account, keptId = '') {
    const now = Date.now()
    this.journal.runTransaction(() => {
      for (const [id, endedAt] of this.endedSessions) {
        if (endedAt < now - tokenSeconds * 1000) this.endedSessions.delete(id)
      }
      for (const [token, session] of this.sessions) {
        if (session.userId !== userId || sessionId(token) === keptId) continue
        this.sessions.delete(token)
        this.endedSessions.set(sessionId(token), now)
      }
      this.onSessionsEnded(userId)
    })
  }

  /**
   * Signs the other devices out after a change of password or address. The current device keeps its session,
   * so that its old tokens still work if the response is lost.
   */
  endOtherSessions(account: Account, idToken: string) {
    const keptId = textOf(decodeToken(idToken)?.sid)
    this.endSessions(account, keptId)
    const [kept] = [...this.sessions].filter(([token]) => sessionId(token) === keptId)
    if (!kept) return this.signIn(account, 'password')
    const [refreshToken, session] = kept
    this.sessions.change(refreshToken, {provider: 'password'})
    return this.tokens(account, refreshToken, session.provider, session.signedInAt)
  }

  /** Whether the session of the user's token has ended. */
  isSignedOut({claims}: Person) {
    return this.endedSessions.has(textOf(claims.sid))
  }

  refresh(refreshToken: string) {
    const session = this.sessions.get(refreshToken)
    const account = session && this.accounts.get(session.userId)
    if (!session || !account) return null
    return this.tokens(account, refreshToken, session.provider, session.signedInAt)
  }

  /** Returns new tokens for the session of an ID token. */
  renew(idToken: string) {
    const id = textOf(decodeToken(idToken)?.sid)
    const refreshToken = [...this.sessions].find(([token]) => sessionId(token) === id)?.[0]
    return refreshToken === undefined ? null : this.refresh(refreshToken)
  }

  /** Returns the user of an ID token, or null if the account or the session no longer exists. */
  findPerson(token: string): Person | null {
    const person = this.readIdToken(token)
    return person && this.accounts.has(person.userId) && !this.isSignedOut(person) ? person : null
  }

  readIdToken(token: string): Person | null {
    const payload = decodeToken(token)
    if (!payload || typeof payload.sub !== 'string' || payload.sub === '') return null
    if (typeof payload.exp !== 'number' || payload.exp * 1000 < Date.now()) return null
    const {firebase} = payload
    const isAnonymous =
      typeof firebase === 'object' &&
      firebase !== null &&
      'sign_in_provider' in firebase &&
      firebase.sign_in_provider === 'anonymous'
    return {
      claims: payload,
      email: textOf(payload.email),
      isAnonymous,
      phoneNumber: textOf(payload.phone_number),
      userId: payload.sub,
    }
  }

  private tokens(account: Account, refreshToken: string, provider: string, signedInAt: number) {
    const now = Math.floor(Date.now() / 1000)
    const payload = {
      ...account.claims,
      aud: this.projectId,
      auth_time: Math.floor(signedInAt / 1000),
      email: account.email,
      email_verified: account.email !== undefined,
      exp: now + tokenSeconds,
      firebase: {identities: {}, sign_in_provider: provider},
      iat: now,
      iss: `https://securetoken.google.com/${this.projectId}`,
      // Makes tokens of the same second differ: the client ignores a new session whose token is equal.
      jti: newId(),
      name: account.displayName,
      phone_number: account.phoneNumber,
      sid: sessionId(refreshToken),
      sub: account.userId,
      user_id: account.userId,
    }
    return {
      expiresIn: String(tokenSeconds),
      idToken: `${encodeBase64Json({alg: 'none', typ: 'JWT'})}.${encodeBase64Json(payload)}.`,
      localId: account.userId,
      refreshToken,
    }
  }
}
