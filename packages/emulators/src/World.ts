import {Database} from './database/Database.ts'
import type {Path} from './database/Database.ts'
import {newId} from './ids.ts'
import {Journal} from './persistence/Journal.ts'
import {PersistentMap} from './persistence/PersistentMap.ts'
import {RateLimiter} from './limits.ts'
import {Accounts} from './signIn/Accounts.ts'
import type {AccountsSnapshot} from './signIn/Accounts.ts'

/** Makes a callable (by name, or "api-fetch:groupPage") or a sign-in request slow, or fail (for tests). */
type Fault = {
  /** replaces the callable's result */
  answer?: unknown
  code: string
  delay?: number
  details?: unknown
  /** The callable runs, and only its response fails. */
  isLate?: boolean
  message?: string
  /** the number of affected calls; without it, the fault stays until it is cleared */
  times?: number
}

export type StoredFile = {
  bucket: string
  bytes: Buffer
  contentType: string
  created: number
  extra: Record<string, unknown>
  name: string
  ownerId: string
  token: string
  updated: number
}

export type PushMessage = {data: Record<string, string>}

export type LinkPreview = {description: string; imageUrl: string; title: string}

/** A link that users share, with the preview that messengers show. */
export type SharedLink = {preview?: LinkPreview; target: string}

export type WorldSnapshot = {
  accounts: AccountsSnapshot
  files: StoredFile[]
  pageOrigin?: string
  personKey?: string
  shortLinks: [string, SharedLink][]
  tree: unknown
}

/** The whole state of the local back end, shared by all emulated services. */
export class World {
  readonly journal = new Journal()
  readonly database = new Database(this.journal)
  readonly accounts: Accounts
  readonly rateLimiter = new RateLimiter(this.journal)
  /** Prints after the current transaction is committed, so that nothing is reported that is rolled back. */
  readonly print: (line: string) => void
  private readonly configuredPersonKey: string
  /** Values that the process stores for its next start. */
  readonly settings = new PersistentMap<string>(this.journal, 'settings')
  /** The platform's secret API key at the payment provider. */
  readonly providerKey = `sk_test_${newId(24)}`
  /** The base URL for links in e-mails. Never taken from a request, whose Host header can be forged. */
  origin = ''
  /** the base URL of stored files and sample pictures */
  storageOrigin = ''
  readonly files = new PersistentMap<StoredFile>(this.journal, 'files')
  readonly shortLinks = new PersistentMap<SharedLink>(this.journal, 'shortLinks')
  sinks = new Map<string, unknown[]>()
  faults = new Map<string, Fault>()
  deniedPaths: Path[] = []
  pendingUpdate: unknown = null
  /**
   * E-mails and text messages are printed in the terminal instead of being sent. If many people get the same
   * e-mail, it is printed once, with their number as the address.
   */
  readonly sendMail = (address: string, text: string) => this.print(`E-mail to ${address}: ${text}`)
  readonly sendText = (phoneNumber: string, text: string) =>
    this.print(`Text to ${phoneNumber}: ${text}`)
  /** The push server replaces this. */
  sendPush: (token: string, message: PushMessage) => 'sent' | 'too-big' = () => 'sent'
  private readonly rightsListeners = new Set<() => void>()

  constructor({
    personKey = '',
    print,
    projectId,
  }: {
    personKey?: string
    print: (line: string) => void
    projectId: string
  }) {
    this.configuredPersonKey = personKey
    this.print = line => this.journal.afterCommit(() => print(line))
    this.accounts = new Accounts(projectId, this.journal)
  }

  /** The HMAC key that recognizes deleted users who come back. A configured key is never stored. */
  get personKey() {
    const existingKey = this.configuredPersonKey || this.settings.get('personKey')
    if (existingKey) return existingKey
    const key = newId(40)
    this.settings.set('personKey', key)
    return key
  }

  /** the origin of the web app's last request */
  get pageOrigin() {
    return this.settings.get('pageOrigin') ?? ''
  }

  set pageOrigin(origin: string) {
    if (origin !== this.pageOrigin) this.settings.set('pageOrigin', origin)
  }

  onRightsChanged(listener: () => void) {
    this.rightsListeners.add(listener)
  }

  /** Call this when access changes without a change in the database, for example on sign-out. */
  emitRightsChanged() {
    this.journal.afterCommit(() => {
      for (const listener of this.rightsListeners) listener()
    })
  }

  deny(paths: Path[]) {
    this.deniedPaths = paths
    this.emitRightsChanged()
  }

  consumeFault(name: string): Fault | null {
    const fault = this.faults.get(name)
    if (!fault) return null
    if (fault.times !== undefined) {
      fault.times -= 1
      if (fault.times <= 0) this.faults.delete(name)
    }
    return fault
  }

  clear() {
    this.faults.clear()
    this.rateLimiter.clear()
    this.deny([])
    this.sinks.clear()
    this.pendingUpdate = null
    this.files.clear()
    this.shortLinks.clear()
    this.accounts.clear()
    this.database.apply([[[], null]])
  }

  snapshot(): WorldSnapshot {
    return {
      accounts: this.accounts.snapshot(),
      files: [...this.files.values()],
      shortLinks: [...this.shortLinks],
      tree: this.database.get([]),
    }
  }

  restore({accounts, files, pageOrigin, personKey, shortLinks, tree}: WorldSnapshot) {
    if (pageOrigin) this.pageOrigin = pageOrigin
    if (personKey) this.settings.set('personKey', personKey)
    this.database.apply([[[], tree]])
    this.accounts.restore(accounts)
    for (const [code, link] of shortLinks) this.shortLinks.set(code, link)
    for (const file of files) this.files.set(`${file.bucket}/${file.name}`, file)
  }
}

/** Runs after each database write, for example to update copies of a record. */
export type DatabaseTrigger = (world: World, paths: readonly Path[]) => void
