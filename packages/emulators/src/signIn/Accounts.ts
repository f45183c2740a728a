import {randomBytes, randomInt, scryptSync, timingSafeEqual} from 'node:crypto'
import {HOUR, MINUTE} from '../durations.ts'
import {newId} from '../ids.ts'
import {parseJson} from '../json.ts'
import type {Journal} from '../persistence/Journal.ts'
import {PersistentMap} from '../persistence/PersistentMap.ts'
import {normalizeEmail} from './toAddress.ts'

export type Identity = {providerId: string; rawId: string; email?: string; displayName?: string}

export type Account = {
  userId: string
  /** signs the person in, who has proven that they read its mail: nobody else's account holds it */
  email?: string
  /** an address for mail alone, proven as well */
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

/** Who sends a request, as the ID token says. */
export type Person = {
  userId: string
  isAnonymous: boolean
  claims: Record<string, unknown>
  email: string
  phoneNumber: string
}

/** As long as a sign-in service takes somebody's last sign-in for a proof that they are there. */
const recentSignInPeriod = 5 * MINUTE

/** The ways into an account are its keys: whoever merely holds its phone can't change them. */
export const hasRecentSignIn = (person: Person | null) =>
  Date.now() - Number(person?.claims.auth_time ?? 0) * 1000 <= recentSignInPeriod

type SentText = {
  phoneNumber: string
  /** stands for the right code, once that was given */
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
  /** the six digits of a sign-in mail */
  verificationCode?: string
}

type Session = {userId: string; provider: string; signedInAt: number}

/** As earlier runs have kept it: anybody could name an address, and prove it later or never. */
type StoredAccount = Account & {emailVerified?: boolean; signsInByLink?: boolean}

export type AccountsSnapshot = {
  accounts: StoredAccount[]
  endedSessions?: [string, number][]
  sessions: [string, Session][]
  mails: SentMail[]
}

export const sampleCode = '123456'

const codeLifetime = HOUR

/** Long enough that the clients, which refresh 300 s early, do so rarely. */
const tokenSeconds = 3600

/** By this a token names the session that it belongs to; the rest of a refresh token is its secret. */
const sessionId = (refreshToken: string) => refreshToken.slice(0, 12)

const encodeBase64Json = (value: unknown) =>
  Buffer.from(JSON.stringify(value)).toString('base64url')

/** The payload of a token; the local back end signs nothing, as the official emulator does. */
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

/** The numbers and addresses that are shown to be somebody's own. */
export const listConfirmedAddresses = ({confirmedEmail, email, phoneNumber}: Account) => [
  ...new Set([phoneNumber, email, confirmedEmail].filter(address => address !== undefined)),
]

/**
 * Takes the addresses away that accounts of earlier runs never proved. Who had proven another one before
 * signs in with that again, unless it is somebody's by now.
 */
function removeUnverified(kept: readonly StoredAccount[]): Account[] {
  const taken = new Set(kept.map(({email, emailVerified}) => emailVerified !== false && email))
  return kept.map(({emailVerified = true, signsInByLink: _, ...account}) => {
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
  /** Since when; an ID token would outlive its session by up to an hour. */
  private readonly endedSessions: PersistentMap<number>
  private readonly sentTexts: PersistentMap<SentText>
  private readonly sentMails: PersistentMap<SentMail>
  readonly projectId: string
  /** Told when confirmed addresses come to an account or leave it; whoever keeps records sets it. */
  onConfirmedAddressesChanged: (change: AddressChange) => void = () => {}
  /** Told when phones of an account were signed out; the one that goes on registers itself again. */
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

  /** Brings accounts up to date that an earlier version has kept. */
  removeUnverifiedEmails() {
    const kept: StoredAccount[] = this.all()
    if (!kept.some(account => 'emailVerified' in account)) return
    for (const account of removeUnverified(kept)) this.accounts.set(account.userId, account)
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

  /** The texts that were sent, the newest last. */
  get texts() {
    return [...this.sentTexts.values()]
  }

  get mails() {
    return [...this.sentMails.values()]
  }

  /** Codes go with their time, never because others were sent since. */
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

  /** Whether the person has shown that they read what is sent there. */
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

  /** Phones with an older e-mail address or password have to sign in anew. */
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
   * The phone that changes the login goes on. Its session stays the same: were the answer lost, its old
   * tokens would sign it out.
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

  /** Whether the phone was signed out since it got its token. */
  isSignedOut({claims}: Person) {
    return this.endedSessions.has(textOf(claims.sid))
  }

  refresh(refreshToken: string) {
    const session = this.sessions.get(refreshToken)
    const account = session && this.accounts.get(session.userId)
    if (!session || !account) return null
    return this.tokens(account, refreshToken, session.provider, session.signedInAt)
  }

  /** New tokens of the session that one belongs to. */
  renew(idToken: string) {
    const id = textOf(decodeToken(idToken)?.sid)
    const refreshToken = [...this.sessions].find(([token]) => sessionId(token) === id)?.[0]
    return refreshToken === undefined ? null : this.refresh(refreshToken)
  }

  /** Who sends a request, unless the account or the session is gone: a token outlives them. */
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
      // Two tokens of one second differ: a client keeps an equal one, and forgets the newer session.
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
