import {Database} from './database/Database.ts'
import type {Path} from './database/Database.ts'
import {newId} from './ids.ts'
import {Journal} from './persistence/Journal.ts'
import {PersistentMap} from './persistence/PersistentMap.ts'
import {RateLimiter} from './limits.ts'
import {Accounts} from './signIn/Accounts.ts'
import type {AccountsSnapshot} from './signIn/Accounts.ts'

/** Makes a callable (by name, or "api-fetch:groupPage") or a sign-in request slow or fail. */
type Fault = {
  /** what a callable answers in place of its own result */
  answer?: unknown
  code: string
  delay?: number
  details?: unknown
  /** The callable does its work first, and only its answer gets lost. */
  isLate?: boolean
  message?: string
  /** how often; without it until the faults are cleared */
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

type ShortLink = {target: string}

export type WorldSnapshot = {
  accounts: AccountsSnapshot
  files: StoredFile[]
  pageOrigin?: string
  personKey?: string
  shortLinks: [string, ShortLink][]
  tree: unknown
}

/** Everything the outside services know. All of them read and change this one thing. */
export class World {
  readonly journal = new Journal()
  readonly database = new Database(this.journal)
  readonly accounts: Accounts
  readonly rateLimiter = new RateLimiter(this.journal)
  /** Nobody reads of what is undone after all. */
  readonly print: (line: string) => void
  private readonly chosenKey: string
  /** What the process itself needs to know again. */
  readonly settings = new PersistentMap<string>(this.journal, 'settings')
  /** By this the payment provider knows the platform's own servers. */
  readonly providerKey = `sk_test_${newId(24)}`
  /** where people reach this process, for links in mails: a request may name any other place */
  origin = ''
  /** where the app reaches stored files and the sample pictures */
  storageOrigin = ''
  readonly files = new PersistentMap<StoredFile>(this.journal, 'files')
  readonly shortLinks = new PersistentMap<ShortLink>(this.journal, 'shortLinks')
  sinks = new Map<string, unknown[]>()
  faults = new Map<string, Fault>()
  deniedPaths: Path[] = []
  pendingUpdate: unknown = null
  /** Every mail and text leaves by these two, and stands in the terminal instead. */
  readonly sendMail = (address: string, text: string) => this.print(`E-mail to ${address}: ${text}`)
  readonly sendText = (phoneNumber: string, text: string) =>
    this.print(`Text to ${phoneNumber}: ${text}`)
  /** The push service puts its own in place. */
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
    this.chosenKey = personKey
    this.print = line => this.journal.afterCommit(() => print(line))
    this.accounts = new Accounts(projectId, this.journal)
  }

  /** Keys the hashes by which former people are known again; one that was set is never stored. */
  get personKey() {
    const known = this.chosenKey || this.settings.get('personKey')
    if (known) return known
    const key = newId(40)
    this.settings.set('personKey', key)
    return key
  }

  /** where the app was last seen in a browser */
  get pageOrigin() {
    return this.settings.get('pageOrigin') ?? ''
  }

  set pageOrigin(origin: string) {
    if (origin !== this.pageOrigin) this.settings.set('pageOrigin', origin)
  }

  onRightsChanged(listener: () => void) {
    this.rightsListeners.add(listener)
  }

  /** Called when people lose or gain rights by other means than the database's records. */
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

/** Keeps the copies of a record in step after a write, whoever wrote. */
export type DatabaseTrigger = (world: World, paths: readonly Path[]) => void
