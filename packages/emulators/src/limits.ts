import type {
  NamedCallable,
  RecordCallable,
  RecordKinds,
} from '../../components/src/model/data/calls/callableNames.ts'
import {DAY, HOUR, MINUTE} from './durations.ts'
import type {Journal} from './persistence/Journal.ts'

type Limit = {most: number; per: number}

type CallName =
  NamedCallable | {[Name in RecordCallable]: `${Name}:${RecordKinds[Name]}`}[RecordCallable]

/** Each call counts, by the person. */
const callLimits = {
  'api-create:generatedAsset': {most: 200, per: DAY},
  'api-create:generatedImage': {most: 50, per: DAY},
  'api-create:groupSearchMessage': {most: 200, per: DAY},
  'api-create:topicTitle': {most: 200, per: DAY},
  'community-createCommunity': {most: 50, per: DAY},
  'feedback-submitFeedback': {most: 50, per: DAY},
  'members-requestToJoin': {most: 30, per: DAY},
  'trustSafety-reportIssue': {most: 50, per: DAY},
} as const satisfies Partial<Record<CallName, Limit>>

/**
 * How often a thing may be asked for: whoever means well never gets there. All but the calls count
 * where they are taken.
 */
const limits = {
  // Of one address, number or account, by each network address: a stranger's flood leaves the owner
  // theirs.
  codeMails: {most: 10, per: DAY},
  codeTexts: {most: 10, per: DAY},
  otherMails: {most: 10, per: DAY},
  wrongPasswords: {most: 30, per: DAY},

  // The same, whoever asks: nobody is guessed or flooded by many together.
  allCodeMails: {most: 50, per: DAY},
  allCodeTexts: {most: 50, per: DAY},
  allOtherMails: {most: 50, per: DAY},
  allWrongPasswords: {most: 150, per: DAY},
  invitationsToOneAddress: {most: 10, per: DAY},
  mailsToUnconfirmedAddress: {most: 10, per: DAY},
  // Extra mails for cancelations, new times and places, and the reader's own registration.
  urgentMailsToUnconfirmedAddress: {most: 10, per: DAY},
  mailsOfOneInvitation: {most: 3, per: DAY},
  wrongCodes: {most: 100, per: DAY},

  // Of one network address, for those who aren't signed in: a whole event shares one.
  failedSignIns: {most: 300, per: HOUR},
  knownAddresses: {most: 300, per: HOUR},
  knownNumbers: {most: 300, per: HOUR},
  sentCodes: {most: 300, per: HOUR},

  // An address book may be sent whole, and then what has changed in it.
  changedContacts: {most: 5000, per: DAY},
  contactUploads: {most: 10, per: DAY},

  // A group, or a topic, hears of one who comes and goes all day once.
  arrivalsInOnePlace: {most: 1, per: DAY},

  // Of one person at one event, for ten minutes each time.
  keptPlaces: {most: 10, per: DAY},

  // Of one person: events, topics and benefits that all members hear of. Events are mailed to them, too.
  groupNews: {most: 30, per: DAY},

  // Of one person: conversations with several people, whom they bring into any, and what they say there.
  messages: {most: 60, per: MINUTE},
  newChats: {most: 50, per: DAY},
  peopleInChats: {most: 500, per: DAY},
  // Each is mailed to everybody.
  announcements: {most: 30, per: DAY},

  // Of one person, to another one.
  invitationsToOnePerson: {most: 30, per: DAY},

  // Of one person.
  mailedPreviews: {most: 30, per: DAY},
  mailedTables: {most: 50, per: DAY},
  invitations: {most: 500, per: DAY},
  invitationsSentAgain: {most: 100, per: DAY},
  newGroupLinks: {most: 20, per: DAY},
  requestsToOneGroup: {most: 5, per: DAY},
  ...callLimits,
} as const satisfies Record<string, Limit>

export type LimitName = keyof typeof limits

/** What strangers may do about somebody: each has a share, and all together have a limit too. */
const sharedTotals = {
  codeMails: 'allCodeMails',
  codeTexts: 'allCodeTexts',
  otherMails: 'allOtherMails',
  wrongPasswords: 'allWrongPasswords',
} as const satisfies Partial<Record<LimitName, LimitName>>

export type SharedLimitName = keyof typeof sharedTotals

/** Six digits are quickly guessed by whoever may go on trying. */
const maxWrongCodes = 10

export const isLimited = (name: string): name is LimitName => Object.hasOwn(limits, name)

const cleanUpThreshold = 10_000

/** Counts what people ask for; a fresh world begins anew. */
export class RateLimiter {
  private readonly counts = new Map<string, {count: number; until: number}>()
  private readonly journal: Journal

  constructor(journal: Journal) {
    this.journal = journal
  }

  clear() {
    this.counts.clear()
  }

  isExhausted(name: LimitName, whom: string, amount = 1) {
    return (this.find(name, whom)?.count ?? 0) + amount > limits[name].most
  }

  /** Counts it, unless that would be too much; answers whether it may be done. */
  consume(name: LimitName, whom: string, amount = 1) {
    if (this.isExhausted(name, whom, amount)) return false
    const known = this.find(name, whom) ?? this.startPeriod(name, whom)
    known.count += amount
    // What could not be done in the end doesn't count.
    this.journal.recordChange(() => (known.count -= amount))
    return true
  }

  isSharedExhausted(name: SharedLimitName, whom: string, asker: string) {
    return this.isExhausted(name, `${whom} ${asker}`) || this.isExhausted(sharedTotals[name], whom)
  }

  /** What is refused to one asker takes nothing from the others. */
  consumeShared(name: SharedLimitName, whom: string, asker: string) {
    return this.consume(name, `${whom} ${asker}`) && this.consume(sharedTotals[name], whom)
  }

  resetShared(name: SharedLimitName, whom: string) {
    this.counts.delete(`${sharedTotals[name]} ${whom}`)
    for (const key of this.counts.keys()) {
      if (key.startsWith(`${name} ${whom} `)) this.counts.delete(key)
    }
  }

  /**
   * Whether a sent code may be tried again. Once an address has seen many wrong codes, each new one is
   * good for a single try: guessing ends there, and its owner still comes in.
   */
  mayTryCode(whom: string, wrongCodes: number) {
    return wrongCodes < (this.isExhausted('wrongCodes', whom) ? 1 : maxWrongCodes)
  }

  private find(name: LimitName, whom: string) {
    const known = this.counts.get(`${name} ${whom}`)
    return known && known.until > Date.now() ? known : undefined
  }

  private startPeriod(name: LimitName, whom: string) {
    const now = Date.now()
    if (this.counts.size >= cleanUpThreshold) {
      for (const [key, {until}] of this.counts) if (until <= now) this.counts.delete(key)
    }
    const known = {count: 0, until: now + limits[name].per}
    this.counts.set(`${name} ${whom}`, known)
    return known
  }
}
