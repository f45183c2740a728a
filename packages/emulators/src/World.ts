import {Database} from './database/Database.ts'
import type {Path} from './database/Database.ts'
import {newId} from './ids.ts'
import {Uses} from './limits.ts'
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
  storageOrigin: string
  tree: unknown
}

/** Everything the outside services know. All of them read and change this one thing. */
export class World {
  readonly database = new Database()
  readonly accounts: Accounts
  readonly uses = new Uses()
  readonly print: (line: string) => void
  /** Keys the hashes by which former people are known again; one that was set is never stored. */
  personKey: string
  private readonly isKeySet: boolean
  /** By this the payment provider knows the platform's own servers. */
  readonly providerKey = `sk_test_${newId(24)}`
  /** where people reach this process, for links in mails: a request may name any other place */
  origin = ''
  /** where the app reaches stored files and the sample pictures */
  storageOrigin = ''
  /** where the app was last seen in a browser */
  pageOrigin = ''
  files = new Map<string, StoredFile>()
  shortLinks = new Map<string, ShortLink>()
  sinks = new Map<string, unknown[]>()
  faults = new Map<string, Fault>()
  denials: Path[] = []
  pendingUpdate: unknown = null
  /** Every mail and text leaves by these two, and stands in the terminal instead. */
  readonly sendMail = (address: string, text: string) => this.print(`E-mail to ${address}: ${text}`)
  readonly sendText = (phoneNumber: string, text: string) =>
    this.print(`Text to ${phoneNumber}: ${text}`)
  /** The push service puts its own in place. */
  sendPush: (token: string, message: PushMessage) => 'sent' | 'too-big' = () => 'sent'
  private readonly changeListeners = new Set<() => void>()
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
    this.isKeySet = personKey !== ''
    this.personKey = personKey || newId(40)
    this.print = print
    this.accounts = new Accounts(projectId, () => this.changed())
    this.database.onChange(() => this.changed())
  }

  /** Called after a change of anything that a snapshot keeps. */
  changed() {
    for (const listener of this.changeListeners) listener()
  }

  onChange(listener: () => void) {
    this.changeListeners.add(listener)
  }

  onRightsChanged(listener: () => void) {
    this.rightsListeners.add(listener)
  }

  /** Called when people lose or gain rights by other means than the database's records. */
  rightsChanged() {
    for (const listener of this.rightsListeners) listener()
  }

  deny(paths: Path[]) {
    this.denials = paths
    this.rightsChanged()
  }

  takeFault(name: string): Fault | null {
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
    this.uses.clear()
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
      pageOrigin: this.pageOrigin,
      personKey: this.isKeySet ? undefined : this.personKey,
      shortLinks: [...this.shortLinks],
      storageOrigin: this.storageOrigin,
      tree: this.database.get([]),
    }
  }

  restore({accounts, files, pageOrigin = '', personKey, shortLinks, tree}: WorldSnapshot) {
    this.pageOrigin = pageOrigin
    if (!this.isKeySet && personKey) this.personKey = personKey
    this.database.apply([[[], tree]])
    this.accounts.restore(accounts)
    this.shortLinks = new Map(shortLinks)
    this.files = new Map(files.map(file => [`${file.bucket}/${file.name}`, file]))
  }
}

/** Keeps the copies of a record in step after a write, whoever wrote. */
export type FollowUp = (world: World, paths: readonly Path[]) => void
