import {DAY, HOUR} from './durations.ts'

type Limit = {most: number; per: number}

/**
 * How often a thing may be asked for: whoever means well never gets there. What is named like a
 * callable counts each of its calls by the person, the others count where they are taken.
 */
const limits = {
  // Of one address or number, whoever asks: its owner is neither guessed nor flooded.
  codeMails: {most: 10, per: DAY},
  codeTexts: {most: 10, per: DAY},
  otherMails: {most: 10, per: DAY},
  invitationsToOneAddress: {most: 10, per: DAY},
  mailsOfOneInvitation: {most: 3, per: DAY},
  wrongPasswords: {most: 30, per: DAY},

  // Of one network address, for those who aren't signed in: a whole event shares one.
  knownNumbers: {most: 300, per: HOUR},
  sentCodes: {most: 300, per: HOUR},

  // An address book may be sent whole, and then what has changed in it.
  changedContacts: {most: 5000, per: DAY},
  contactUploads: {most: 10, per: DAY},

  // Of one person.
  mailedPreviews: {most: 30, per: DAY},
  mailedTables: {most: 50, per: DAY},
  invitations: {most: 500, per: DAY},
  invitationsSentAgain: {most: 100, per: DAY},
  requestsToOneGroup: {most: 5, per: DAY},
  'api-create:generatedAsset': {most: 200, per: DAY},
  'api-create:generatedImage': {most: 50, per: DAY},
  'api-create:groupSearchMessage': {most: 200, per: DAY},
  'api-create:topicTitle': {most: 200, per: DAY},
  'feedback-submitFeedback': {most: 50, per: DAY},
  'members-requestToJoin': {most: 30, per: DAY},
  'trustSafety-reportIssue': {most: 50, per: DAY},
} as const satisfies Record<string, Limit>

export type LimitName = keyof typeof limits

export const isLimited = (name: string): name is LimitName => Object.hasOwn(limits, name)

const sweepAt = 10_000

/** Counts what people ask for; a fresh world begins anew. */
export class Uses {
  private readonly counts = new Map<string, {count: number; until: number}>()

  clear() {
    this.counts.clear()
  }

  isSpent(name: LimitName, whom: string, amount = 1) {
    return (this.find(name, whom)?.count ?? 0) + amount > limits[name].most
  }

  /** Counts it, unless that would be too much; answers whether it may be done. */
  take(name: LimitName, whom: string, amount = 1) {
    if (this.isSpent(name, whom, amount)) return false
    const known = this.find(name, whom)
    if (known) known.count += amount
    else this.begin(name, whom, amount)
    return true
  }

  forget(name: LimitName, whom: string) {
    this.counts.delete(`${name} ${whom}`)
  }

  private find(name: LimitName, whom: string) {
    const known = this.counts.get(`${name} ${whom}`)
    return known && known.until > Date.now() ? known : undefined
  }

  private begin(name: LimitName, whom: string, count: number) {
    const now = Date.now()
    if (this.counts.size >= sweepAt) {
      for (const [key, {until}] of this.counts) if (until <= now) this.counts.delete(key)
    }
    this.counts.set(`${name} ${whom}`, {count, until: now + limits[name].per})
  }
}
