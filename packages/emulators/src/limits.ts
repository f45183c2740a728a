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

/** Limits per user, counted with each call. */
const callLimits = {
  'api-create:generatedAsset': {most: 200, per: DAY},
  'api-create:generatedImage': {most: 50, per: DAY},
  'api-create:groupSearchMessage': {most: 200, per: DAY},
  'api-create:topicTitle': {most: 200, per: DAY},
  'community-createCommunity': {most: 50, per: DAY},
  'feedback-submitFeedback': {most: 50, per: DAY},
  'members-requestToJoin': {most: 30, per: DAY},
  'stripe-saveDisputedPayment': {most: 50, per: DAY},
  'trustSafety-reportIssue': {most: 50, per: DAY},
} as const satisfies Partial<Record<CallName, Limit>>

/**
 * Rate limits, well above normal use. Those in `callLimits` are counted for each call, the others where the
 * code calls `consume`.
 */
const limits = {
  // Per e-mail address, phone number or account, and IP address: an attacker can't use up the owner's limit.
  codeMails: {most: 10, per: DAY},
  codeTexts: {most: 10, per: DAY},
  otherMails: {most: 10, per: DAY},
  wrongPasswords: {most: 30, per: DAY},

  // Per e-mail address, phone number or account, for all IP addresses together.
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

  // Per IP address, before sign-in. They are high because all guests of an event can share one address.
  failedSignIns: {most: 300, per: HOUR},
  knownAddresses: {most: 300, per: HOUR},
  knownNumbers: {most: 300, per: HOUR},
  sentCodes: {most: 300, per: HOUR},

  // Per user: the app uploads the whole address book once, and then its changes.
  changedContacts: {most: 5000, per: DAY},
  contactUploads: {most: 10, per: DAY},

  // Notifications about a user who joins a group or topic, even if they leave and join again.
  arrivalsInOnePlace: {most: 1, per: DAY},

  // Notifications about a group's new members. The members screen lists all of them.
  newMembers: {most: 10, per: DAY},
  // Pushes and e-mails to a group's leaders about requests to join. More are in the inbox only.
  joinRequests: {most: 30, per: DAY},

  // Places held for ten minutes during checkout, per user and event.
  keptPlaces: {most: 10, per: DAY},

  // Per user: new events, topics and benefits, which notify all members. Events are also e-mailed.
  groupNews: {most: 30, per: DAY},

  // Per user, in all chats.
  messages: {most: 60, per: MINUTE},
  newChats: {most: 50, per: DAY},
  peopleInChats: {most: 500, per: DAY},
  // Each announcement is e-mailed to all members.
  announcements: {most: 30, per: DAY},

  // Per sender and recipient.
  invitationsToOnePerson: {most: 30, per: DAY},
  // All pushes and e-mails that one user causes to another one, except for chat messages and payments. Further
  // notifications are in the inbox only.
  notificationsToOnePerson: {most: 60, per: DAY},
  // Per event owner and attendee. More are in the inbox only.
  reminders: {most: 30, per: DAY},

  // Per user.
  mailedPreviews: {most: 30, per: DAY},
  mailedTables: {most: 50, per: DAY},
  invitations: {most: 500, per: DAY},
  invitationsSentAgain: {most: 100, per: DAY},
  newGroupLinks: {most: 20, per: DAY},
  requestsToOneGroup: {most: 5, per: DAY},
  ...callLimits,
} as const satisfies Record<string, Limit>

export type LimitName = keyof typeof limits

/** Limits per IP address, each with the limit for all IP addresses together. */
const sharedTotals = {
  codeMails: 'allCodeMails',
  codeTexts: 'allCodeTexts',
  otherMails: 'allOtherMails',
  wrongPasswords: 'allWrongPasswords',
} as const satisfies Partial<Record<LimitName, LimitName>>

export type SharedLimitName = keyof typeof sharedTotals

/** Six-digit codes could be guessed with unlimited attempts. */
const maxWrongCodes = 10

export const isLimited = (name: string): name is LimitName => Object.hasOwn(limits, name)

const cleanUpThreshold = 10_000

/** Counts uses in memory; they aren't stored between starts. */
export class RateLimiter {
  private readonly counts = new Map<string, {count: number; until: number}>()
  private readonly journal: Journal
  private cleanUpSize = cleanUpThreshold

  constructor(journal: Journal) {
    this.journal = journal
  }

  clear() {
    this.counts.clear()
  }

  isExhausted(name: LimitName, subject: string, amount = 1) {
    return (this.find(name, subject)?.count ?? 0) + amount > limits[name].most
  }

  /** Counts a use and returns true, or returns false if the limit is reached. */
  consume(name: LimitName, subject: string, amount = 1) {
    if (this.isExhausted(name, subject, amount)) return false
    const period = this.find(name, subject) ?? this.startPeriod(name, subject)
    period.count += amount
    // A rolled-back transaction doesn't count.
    this.journal.recordChange(() => (period.count -= amount))
    return true
  }

  isSharedExhausted(name: SharedLimitName, subject: string, ipAddress: string) {
    return (
      this.isExhausted(name, `${subject} ${ipAddress}`) ||
      this.isExhausted(sharedTotals[name], subject)
    )
  }

  /** Checks the limit per IP address first, so that refused attempts don't use up the shared limit. */
  consumeShared(name: SharedLimitName, subject: string, ipAddress: string) {
    return (
      this.consume(name, `${subject} ${ipAddress}`) && this.consume(sharedTotals[name], subject)
    )
  }

  resetShared(name: SharedLimitName, subject: string) {
    this.counts.delete(`${sharedTotals[name]} ${subject}`)
    for (const key of this.counts.keys()) {
      if (key.startsWith(`${name} ${subject} `)) this.counts.delete(key)
    }
  }

  /**
   * Whether another attempt to enter a code is allowed. After many wrong codes for an address, each new code
   * allows one attempt: this stops guessing, and the owner can still sign in.
   */
  mayTryCode(subject: string, wrongCodes: number) {
    return wrongCodes < (this.isExhausted('wrongCodes', subject) ? 1 : maxWrongCodes)
  }

  private find(name: LimitName, subject: string) {
    const period = this.counts.get(`${name} ${subject}`)
    return period && period.until > Date.now() ? period : undefined
  }

  private startPeriod(name: LimitName, subject: string) {
    const now = Date.now()
    if (this.counts.size >= this.cleanUpSize) {
      for (const [key, {until}] of this.counts) if (until <= now) this.counts.delete(key)
      // If few have expired, going through all of them for each new one would be slow.
      this.cleanUpSize = Math.max(cleanUpThreshold, 2 * this.counts.size)
    }
    const period = {count: 0, until: now + limits[name].per}
    this.counts.set(`${name} ${subject}`, period)
    return period
  }
}
