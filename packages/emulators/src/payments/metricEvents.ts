import type {
  GroupMetricEvent,
  GroupMetricEventType,
} from '../../../components/src/model/admin/metrics/GroupMetricEvent.ts'
import {isRecord} from '../checks.ts'
import {toPath} from '../database/Database.ts'
import type {Database, Path} from '../database/Database.ts'
import {newKey} from '../ids.ts'
import {readPaymentSettings} from './paymentRecords.ts'

type MetricEvent = Required<Omit<GroupMetricEvent, 'id'>>

/** Where somebody stands with the group's money; free plans are no standing at all. */
type PaymentState = 'canceled' | 'current' | 'none' | 'pastDue' | 'paused' | 'trial'

const stateAfterEvent: Partial<Record<GroupMetricEventType, PaymentState>> = {
  paidMembershipCanceledByUser: 'canceled',
  paidMembershipEnded: 'none',
  paidMembershipNowCurrent: 'current',
  paidMembershipPastDue: 'pastDue',
  paidMembershipPaused: 'paused',
  paidMembershipRestarted: 'current',
  paidMembershipStarted: 'current',
  paidMembershipUncanceledByUser: 'current',
}
const stateOfStatus: Readonly<Record<string, PaymentState>> = {
  active: 'current',
  canceled_user: 'canceled',
  past_due: 'pastDue',
  paused: 'paused',
  trialing: 'trial',
}

const eventsPath = (groupId: string) => `communityAdminMetrics/${groupId}/rawEvents`

const isFreePlan = (database: Database, groupId: string, planId: unknown) => {
  if (planId === 'free' || planId === 'exempt') return true
  const plan = readPaymentSettings(database, groupId).membershipPlans?.[String(planId)]
  return Boolean(plan && !plan.price?.amountInCents && !plan.firstIntervalAdjustment?.amountInCents)
}

/** Reads a field as it was before a change, or as it will be after it. */
type Read = (path: string) => unknown

const readPaymentState = (database: Database, read: Read, groupId: string, userId: string) => {
  if (!read(`communityMembers/${groupId}/${userId}`)) return 'none'
  const record = `stripe/subscriptions/membershipStatus/${groupId}/${userId}`
  if (isFreePlan(database, groupId, read(`${record}/priceId`))) return 'none'
  // A trial that was given up runs to its end all the same.
  const subscription = `stripe/subscriptions/byGroup/${groupId}/${userId}`
  if (read(`${subscription}/status`) === 'trialing') return 'trial'
  const standing = stateOfStatus[String(read(`${record}/status`))] ?? 'none'
  // Whom a role spares before they ever paid has nothing to pause.
  return standing === 'paused' && !read(`${subscription}/paused`) ? 'none' : standing
}

/** What has happened when somebody comes to stand elsewhere than their last events say. */
function findEvents(
  history: readonly MetricEvent[],
  standing: PaymentState,
  /** counts for those of whom no event tells */
  before: PaymentState,
): GroupMetricEventType[] {
  const types = history.map(({type}) => type)
  const lastOfTrial = types.findLast(type => type.startsWith('freeTrial'))
  const isInTrial = lastOfTrial ? lastOfTrial === 'freeTrialStarted' : before === 'trial'
  if (standing === 'trial') return isInTrial ? [] : ['freeTrialStarted']

  const lastOfPayer = types.findLast(type => type in stateAfterEvent)
  const former = (lastOfPayer ? stateAfterEvent[lastOfPayer] : before) ?? 'none'
  const findPayerEvent = (): GroupMetricEventType | undefined => {
    if (standing === former) return undefined
    if (standing === 'pastDue') return 'paidMembershipPastDue'
    if (standing === 'current') {
      if (former === 'canceled') return 'paidMembershipUncanceledByUser'
      if (former === 'pastDue') return 'paidMembershipNowCurrent'
      if (lastOfPayer || former === 'paused') return 'paidMembershipRestarted'
      return lastOfTrial || isInTrial ? 'paidMembershipNowCurrent' : 'paidMembershipStarted'
    }
    // Who pays nothing has nothing to end.
    if (former === 'none' || former === 'trial') return undefined
    if (standing === 'canceled') return 'paidMembershipCanceledByUser'
    return standing === 'paused' ? 'paidMembershipPaused' : 'paidMembershipEnded'
  }
  const payerEvent = findPayerEvent()
  return [...(isInTrial ? (['freeTrialEnded'] as const) : []), ...(payerEvent ? [payerEvent] : [])]
}

/** Where a member's standing is read. */
const areas = ['communityMembers', 'stripe']

/**
 * The figures of a group rest on these events. They belong to the change of a membership itself, be it
 * a payment, a press of the member's or the day on which a period ends; leaving the group ends it too.
 */
export function recordMembershipEvents(
  database: Database,
  changes: readonly (readonly [Path, unknown])[],
): Record<string, unknown> {
  const concerned = new Map<string, readonly [groupId: string, userId: string]>()
  for (const [path] of changes) {
    const isStatus = path[0] === 'stripe' && path[2] === 'membershipStatus'
    const [groupId, userId] = isStatus ? path.slice(3) : path.slice(1, 3)
    const isMember = path[0] === 'communityMembers' && path.length === 3
    if (groupId && userId && (isStatus || isMember)) {
      concerned.set(`${groupId}/${userId}`, [groupId, userId])
    }
  }

  // Thousands of members may change in one write: nothing is looked for among all changes for each.
  const written = new Map<string, {index: number; value: unknown}>()
  for (const [index, [path, value]] of changes.entries()) {
    if (!path[0] || areas.includes(path[0])) written.set(path.join('/'), {index, value})
  }
  const readAfter: Read = text => {
    const path = toPath(text)
    const [last] = Array.from({length: path.length + 1}, (_, depth) => ({
      change: written.get(path.slice(0, depth).join('/')),
      depth,
    }))
      .filter(({change}) => change)
      .toSorted((one, other) => (other.change?.index ?? 0) - (one.change?.index ?? 0))
    if (!last) return database.get(path)
    return path
      .slice(last.depth)
      .reduce<unknown>((branch, key) => (isRecord(branch) ? branch[key] : null), last.change?.value)
  }
  const histories = new Map<string, Map<string, MetricEvent[]>>()
  const readHistory = (groupId: string, userId: string) => {
    const events = database.read<Record<string, MetricEvent>>(eventsPath(groupId)) ?? {}
    const known =
      histories.get(groupId) ?? Map.groupBy(Object.values(events), event => event.userId)
    histories.set(groupId, known)
    return known.get(userId) ?? []
  }
  const added: Record<string, unknown> = {}
  for (const [groupId, userId] of concerned.values()) {
    const before = readPaymentState(database, path => database.read(path), groupId, userId)
    const standing = readPaymentState(database, readAfter, groupId, userId)
    const history = readHistory(groupId, userId).toSorted(
      (one, other) => one.timestamp - other.timestamp,
    )
    let latest = history.at(-1)?.timestamp ?? 0
    for (const type of findEvents(history, standing, before)) {
      // No two of one member in the same instant: their order tells where the member stands.
      latest = Math.max(Date.now(), latest + 1)
      added[`${eventsPath(groupId)}/${newKey()}`] = {timestamp: latest, type, userId}
    }
  }
  return added
}
