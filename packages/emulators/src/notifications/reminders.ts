import {ZorviLinks} from '../../../components/src/model/navigation/links/ZorviLinks.ts'
import type {Database} from '../database/Database.ts'
import {DAY} from '../durations.ts'
import {localTime} from '../events/clock.ts'
import {hasEnded, isInterested, readAllEvents, readAttendance} from '../events/eventRecords.ts'
import type {EventRecord} from '../events/eventRecords.ts'
import {groupOfGuest, hasLeftGroupOf, isEventFor} from '../events/eventRights.ts'
import {describeMove, isMoved} from '../events/moves.ts'
import {listWaiting} from '../events/places.ts'
import {sendEventNotification} from '../events/notifyOfEvent.ts'
import {hasSettings} from '../records/people.ts'
import type {BilingualText} from '../records/readerLanguage.ts'
import {zoneOfReader} from '../records/readerZone.ts'
import type {World} from '../World.ts'
import {removeReminders} from './inbox.ts'
import {wantsPush} from './notificationSwitches.ts'
import {notifyPeople} from './notifyPeople.ts'

type Reminder = 'dayOf' | 'weekly'
type Plan = {event: EventRecord; eventId: string}

/** In the morning, and once a week on Mondays, where the person is. */
const morning = 7

/** Who has told nothing of theirs is where their events are. */
const zoneOf = ({database}: World, userId: string, plans: readonly Plan[]) =>
  zoneOfReader(database, userId) ?? plans.find(({event}) => event.timezone)?.event.timezone ?? 'UTC'

/** Who has a place at it, or is interested in it. */
function listComing(database: Database, {event, eventId}: Plan) {
  const attendance = readAttendance(database, eventId)
  const waiting = new Set(listWaiting(event, attendance))
  return Object.keys(attendance).filter(
    userId =>
      isInterested(attendance[userId]) &&
      !waiting.has(userId) &&
      // The hosts keep the paid places also of those whose account is gone.
      hasSettings(database, userId) &&
      // Whoever has left the group was interested once.
      isEventFor(database, eventId, event, userId),
  )
}

/** What each person has planned, and is still ahead. */
function collectPlans({database}: World, now: number) {
  const plans = new Map<string, Plan[]>()
  for (const plan of readAllEvents(database)) {
    const {canceled, isDraft, timestamp = 0} = plan.event
    if (isDraft || canceled || timestamp <= now) continue
    for (const userId of listComing(database, plan)) {
      plans.set(userId, [...(plans.get(userId) ?? []), plan])
    }
  }
  return plans
}

const describeDay = ({event}: Plan, zone: string): BilingualText => {
  const start = localTime(event.timestamp ?? 0, zone)
  const clockIn = (language: string) =>
    start.toLocaleString(language, {hour: 'numeric', minute: '2-digit'})
  return [
    `${event.name} at ${clockIn('en-US')}`,
    `${clockIn('ja-JP')}から「${event.name}」があります。`,
  ]
}

const findToday = (plans: readonly Plan[], zone: string, now: number) => {
  const today = localTime(now, zone).toPlainDate()
  return plans.filter(({event}) =>
    localTime(event.timestamp ?? 0, zone)
      .toPlainDate()
      .equals(today),
  )
}

/** A run at 6:30 is over before others get up. */
const hourToRemind = (plans: readonly Plan[], zone: string, now: number) => {
  const starts = findToday(plans, zone, now).map(
    ({event}) => localTime(event.timestamp ?? 0, zone).hour,
  )
  return Math.max(0, Math.min(morning, ...starts.map(hour => hour - 1)))
}

/** The events whose day somebody was told: in its morning, or when it was moved. */
const remindedPath = (userId: string) => `remindedOf/${userId}`

function remindOfDay(world: World, userId: string, plans: readonly Plan[], now: number) {
  const {database} = world
  const zone = zoneOf(world, userId, plans)
  const today = findToday(plans, zone, now)
  const known = database.read<Record<string, true>>(remindedPath(userId)) ?? {}
  const ahead = plans.filter(plan => known[plan.eventId] || today.includes(plan))
  database.write({
    [remindedPath(userId)]: Object.fromEntries(ahead.map(({eventId}) => [eventId, true])),
  })
  for (const plan of today) {
    sendEventNotification(
      world,
      {...plan.event, eventId: plan.eventId},
      {
        body: describeDay(plan, zoneOf(world, userId, [plan])),
        channelId: 'eventsDayOfReminder',
        notificationType: 'Event_Reminder',
        title: ['Today', '今日の予定'],
        userIds: [userId],
      },
    )
  }
}

function remindOfWeek(world: World, userId: string, plans: readonly Plan[], now: number) {
  const weekEnd = now + 7 * DAY
  const channelId = 'eventsWeeklyReminder'
  const {database} = world
  const coming = plans.filter(({event, eventId}) => {
    const communityId = groupOfGuest(database, event, userId)
    return (
      (event.timestamp ?? 0) < weekEnd &&
      !hasLeftGroupOf(database, eventId, userId) &&
      wantsPush(database, userId, {channelId, communityId})
    )
  })
  if (coming.length === 0) return
  const names = coming.map(({event}) => event.name)
  notifyPeople(world, {
    body: [names.join(', '), names.join('、')],
    channelId,
    deepLink: ZorviLinks.MyEvents(),
    notificationType: 'Event_WeeklyEventReminder',
    title: ['Your week', '今週の予定'],
    userIds: [userId],
  })
}

const remind = {dayOf: remindOfDay, weekly: remindOfWeek}

/** Reminds everybody at once, whatever the hour. */
export function sendReminders(world: World, kind: Reminder, now = Date.now()) {
  for (const [userId, plans] of collectPlans(world, now)) remind[kind](world, userId, plans, now)
}

/** Reminds those whose morning it is, once a day; run it as often as you like. */
export function sendDueReminders(world: World, now = Date.now()) {
  for (const [userId, plans] of collectPlans(world, now)) {
    const zone = zoneOf(world, userId, plans)
    const here = localTime(now, zone)
    const path = `sentReminders/${userId}`
    const today = here.toPlainDate().toString()
    const isTime = here.hour === hourToRemind(plans, zone, now)
    if (!isTime || world.database.read(path) === today) continue
    world.database.write({[path]: today})
    remindOfDay(world, userId, plans, now)
    if (here.dayOfWeek === 1) remindOfWeek(world, userId, plans, now)
  }
}

/** Whether this morning has told somebody of an event, or was over before it was moved to this day. */
function wasReminded(world: World, userId: string, plan: Plan, now: number) {
  const {database} = world
  if (database.read(`${remindedPath(userId)}/${plan.eventId}`)) return true
  const zone = zoneOf(world, userId, [plan])
  const here = localTime(now, zone)
  const isOver =
    database.read(`sentReminders/${userId}`) === here.toPlainDate().toString() ||
    here.hour > hourToRemind([plan], zone, now)
  return isOver && findToday([plan], zone, now).length > 0
}

/**
 * Takes back what reminders say of an event that was moved since. Answers what to tell those who count on
 * them, however quietly it was moved.
 */
export function correctReminders(
  world: World,
  event: EventRecord,
  before: EventRecord,
  now = Date.now(),
) {
  const corrections = new Map<string, BilingualText>()
  const {eventId = ''} = event
  if (!isMoved(event, before)) return corrections
  removeReminders(world.database, eventId)
  // What was over is held once more: nobody counts on its old time.
  if (hasEnded(event, now) || hasEnded(before, now)) return corrections
  const plan = {event, eventId}
  for (const userId of listComing(world.database, plan)) {
    if (!wasReminded(world, userId, plan, now)) continue
    corrections.set(userId, describeMove(event, before, zoneOf(world, userId, [plan])))
    world.database.write({[`${remindedPath(userId)}/${eventId}`]: true})
  }
  return corrections
}
