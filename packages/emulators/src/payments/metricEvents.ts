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

/** A member's payment state. Free plans count as `none`. */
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

/** Reads a field as it is before or after the write. */
type ReadField = (path: string) => unknown

const readPaymentState = (database: Database, read: ReadField, groupId: string, userId: string) => {
  if (!read(`communityMembers/${groupId}/${userId}`)) return 'none'
  const record = `stripe/subscriptions/membershipStatus/${groupId}/${userId}`
  if (isFreePlan(database, groupId, read(`${record}/priceId`))) return 'none'
  // A canceled trial still runs to its end.
  const subscription = `stripe/subscriptions/byGroup/${groupId}/${userId}`
  if (read(`${subscription}/status`) === 'trialing') return 'trial'
  const state = stateOfStatus[String(read(`${record}/status`))] ?? 'none'
  // Exempt members who never had a subscription have nothing to pause.
  return state === 'paused' && !read(`${subscription}/paused`) ? 'none' : state
}

/** The metric events for a change from the state in the member's latest events to a new one. */
function findEvents(
  history: readonly MetricEvent[],
  state: PaymentState,
  /** the state before the write, for members without events */
  before: PaymentState,
): GroupMetricEventType[] {
  const types = history.map(({type}) => type)
  const lastTrialEvent = types.findLast(type => type.startsWith('freeTrial'))
  const isInTrial = lastTrialEvent ? lastTrialEvent === 'freeTrialStarted' : before === 'trial'
  if (state === 'trial') return isInTrial ? [] : ['freeTrialStarted']

  const lastPaymentEvent = types.findLast(type => type in stateAfterEvent)
  const formerState = (lastPaymentEvent ? stateAfterEvent[lastPaymentEvent] : before) ?? 'none'
  const findPaymentEvent = (): GroupMetricEventType | undefined => {
    if (state === formerState) return undefined
    if (state === 'pastDue') return 'paidMembershipPastDue'
    if (state === 'current') {
      if (formerState === 'canceled') return 'paidMembershipUncanceledByUser'
      if (formerState === 'pastDue') return 'paidMembershipNowCurrent'
      if (lastPaymentEvent || formerState === 'paused') return 'paidMembershipRestarted'
      return lastTrialEvent || isInTrial ? 'paidMembershipNowCurrent' : 'paidMembershipStarted'
    }
    // Members who don't pay have nothing to cancel, pause or end.
    if (formerState === 'none' || formerState === 'trial') return undefined
    if (state === 'canceled') return 'paidMembershipCanceledByUser'
    return state === 'paused' ? 'paidMembershipPaused' : 'paidMembershipEnded'
  }
  const paymentEvent = findPaymentEvent()
  return [
    ...(isInTrial ? (['freeTrialEnded'] as const) : []),
    ...(paymentEvent ? [paymentEvent] : []),
  ]
}

/** The database areas that determine the payment state. */
const relevantAreas = ['communityMembers', 'stripe']

/**
 * Adds the events behind a group's payment metrics to each write that changes a membership: a payment, a
 * cancellation, the end of a period, or leaving the group.
 */
export function recordMembershipEvents(
  database: Database,
  changes: readonly (readonly [Path, unknown])[],
): Record<string, unknown> {
  const affectedMembers = new Map<string, readonly [groupId: string, userId: string]>()
  for (const [path] of changes) {
    const isStatus = path[0] === 'stripe' && path[2] === 'membershipStatus'
    const [groupId, userId] = isStatus ? path.slice(3) : path.slice(1, 3)
    const isMember = path[0] === 'communityMembers' && path.length === 3
    if (groupId && userId && (isStatus || isMember)) {
      affectedMembers.set(`${groupId}/${userId}`, [groupId, userId])
    }
  }

  // One write can change thousands of members, so the changes are indexed by path.
  const writtenValues = new Map<string, {index: number; value: unknown}>()
  for (const [index, [path, value]] of changes.entries()) {
    if (!path[0] || relevantAreas.includes(path[0]))
      writtenValues.set(path.join('/'), {index, value})
  }
  const readAfter: ReadField = text => {
    const path = toPath(text)
    const [last] = Array.from({length: path.length + 1}, (_, depth) => ({
      change: writtenValues.get(path.slice(0, depth).join('/')),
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
    const eventsByUser =
      histories.get(groupId) ?? Map.groupBy(Object.values(events), event => event.userId)
    histories.set(groupId, eventsByUser)
    return eventsByUser.get(userId) ?? []
  }
  const newEvents: Record<string, unknown> = {}
  for (const [groupId, userId] of affectedMembers.values()) {
    const before = readPaymentState(database, path => database.read(path), groupId, userId)
    const state = readPaymentState(database, readAfter, groupId, userId)
    const history = readHistory(groupId, userId).toSorted(
      (one, other) => one.timestamp - other.timestamp,
    )
    let latest = history.at(-1)?.timestamp ?? 0
    for (const type of findEvents(history, state, before)) {
      // Gives each of a member's events its own timestamp, because their order determines the state.
      latest = Math.max(Date.now(), latest + 1)
      newEvents[`${eventsPath(groupId)}/${newKey()}`] = {timestamp: latest, type, userId}
    }
  }
  return newEvents
}
