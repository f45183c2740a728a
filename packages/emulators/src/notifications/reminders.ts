import type {Temporal} from 'temporal-polyfill'
import {ZorviLinks} from '../../../components/src/model/navigation/links/ZorviLinks.ts'
import {describePlace} from '../../../components/src/model/events/rules/describePlace.ts'
import type {Database} from '../database/Database.ts'
import {DAY} from '../durations.ts'
import {isInOtherZone} from '../events/describeStart.ts'
import {localTime} from '../events/localTime.ts'
import {hasEnded, isInterested, readAllEvents, readAttendance} from '../events/eventRecords.ts'
import type {EventRecord} from '../events/eventRecords.ts'
import {findGroupForUser, hasLeftGroupOf, isEventFor} from '../events/eventRights.ts'
import {isMoved} from '../events/moves.ts'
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
type PlannedEvent = {event: EventRecord; eventId: string}

/** Hours at which reminders are sent in the user's time zone. On Mondays, the first one includes the week. */
const reminderHours = {evening: 19, morning: 7}

/** Reminders of events that start before this hour are sent the evening before. */
const earlyHour = 8

/** The user's time zone, or that of their first event that has one. */
const findZone = ({database}: World, userId: string, plans: readonly PlannedEvent[]) =>
  zoneOfReader(database, userId) ?? plans.find(({event}) => event.timezone)?.event.timezone ?? 'UTC'

/** Lists who is reminded of an event: everybody who has a place or is interested. */
function listReminded(database: Database, {event, eventId}: PlannedEvent) {
  const attendance = readAttendance(database, eventId)
  const waiting = new Set(listWaiting(event, attendance))
  return Object.keys(attendance).filter(
    userId =>
      isInterested(attendance[userId]) &&
      !waiting.has(userId) &&
      // Paid places of deleted accounts stay on the hosts' list.
      hasSettings(database, userId) &&
      // Former members may still be marked as interested.
      isEventFor(database, eventId, event, userId),
  )
}

/** Lists the coming events of each user. */
function collectPlans({database}: World, now: number) {
  const plans = new Map<string, PlannedEvent[]>()
  for (const plan of readAllEvents(database)) {
    const {canceled, isDraft, timestamp = 0} = plan.event
    if (isDraft || canceled || timestamp <= now) continue
    for (const userId of listReminded(database, plan)) {
      plans.set(userId, [...(plans.get(userId) ?? []), plan])
    }
  }
  return plans
}

const describeTime = ({event}: PlannedEvent, zone: string): BilingualText => {
  const start = localTime(event.timestamp ?? 0, zone)
  const timeZoneName = isInOtherZone(event, zone) ? 'short' : undefined
  const clockIn = (language: string) =>
    start.toLocaleString(language, {hour: 'numeric', minute: '2-digit', timeZoneName})
  return [
    `${event.name} at ${clockIn('en-US')}`,
    `${clockIn('ja-JP')}から「${event.name}」があります。`,
  ]
}

/** When the user is reminded of an event. */
function findReminderTime({event}: PlannedEvent, zone: string) {
  const start = localTime(event.timestamp ?? 0, zone)
  return start.hour < earlyHour
    ? start.subtract({days: 1}).withPlainTime({hour: reminderHours.evening})
    : start.withPlainTime({hour: reminderHours.morning})
}

/**
 * Events whose day the user knows from a reminder, or from a notification about a new time. Contains the
 * start of events that they were reminded of.
 */
const remindedPath = (userId: string) => `remindedOf/${userId}`

type Reminded = Record<string, number | true>

/**
 * Reminds the user of the day's events, or in the evening of the next day's early ones. After a flight, reminds
 * them of all events whose reminder time has already passed in the new time zone.
 */
function remindOfDay(
  world: World,
  userId: string,
  plans: readonly PlannedEvent[],
  now: number,
  {hasTravelled = false, isEvening = false} = {},
) {
  const {database} = world
  const zone = findZone(world, userId, plans)
  const reminded = database.read<Reminded>(remindedPath(userId)) ?? {}
  const today = localTime(now, zone).toPlainDate()
  const isDue = (plan: PlannedEvent) => {
    if (hasTravelled) return findReminderTime(plan, zone).epochMilliseconds <= now
    const start = localTime(plan.event.timestamp ?? 0, zone)
    return isEvening
      ? start.toPlainDate().equals(today.add({days: 1})) && start.hour < earlyHour
      : start.toPlainDate().equals(today)
  }
  const due = plans.filter(plan => reminded[plan.eventId] !== plan.event.timestamp && isDue(plan))
  const news = due.map(({event, eventId}) => [eventId, event.timestamp])
  const stillAhead = plans.flatMap(({eventId}) =>
    reminded[eventId] ? [[eventId, reminded[eventId]]] : [],
  )
  database.write({[remindedPath(userId)]: Object.fromEntries([...stillAhead, ...news])})
  // "Tomorrow" is often read on the next morning, and "Today" stays in the inbox.
  for (const plan of due) {
    const day = localTime(plan.event.timestamp ?? 0, zone).toPlainDate()
    const weekdayIn = (language: string) => day.toLocaleString(language, {weekday: 'short'})
    const [english, japanese] = day.equals(today) ? ['Today', '今日'] : ['Tomorrow', '明日']
    sendEventNotification(
      world,
      {...plan.event, eventId: plan.eventId},
      {
        body: describeTime(plan, findZone(world, userId, [plan])),
        channelId: 'eventsDayOfReminder',
        // Hosts can add people who haven't agreed to any number of events.
        isInboxOnly: !world.rateLimiter.consume('reminders', `${plan.event.ownerId} ${userId}`),
        notificationType: 'Event_Reminder',
        pushDetails: () => describePlace(plan.event),
        title: [`${english} (${weekdayIn('en-US')})`, `${japanese}（${weekdayIn('ja-JP')}）の予定`],
        userIds: [userId],
      },
    )
  }
}

function remindOfWeek(world: World, userId: string, plans: readonly PlannedEvent[], now: number) {
  const weekEnd = now + 7 * DAY
  const channelId = 'eventsWeeklyReminder'
  const {database} = world
  const coming = plans.filter(({event, eventId}) => {
    const communityId = findGroupForUser(database, event, userId)
    return (
      (event.timestamp ?? 0) < weekEnd &&
      !hasLeftGroupOf(database, eventId, userId) &&
      wantsPush(database, userId, {channelId, communityId})
    )
  })
  if (coming.length === 0) return
  const sorted = coming.toSorted(
    (one, other) => (one.event.timestamp ?? 0) - (other.event.timestamp ?? 0),
  )
  const weekdayOf = (plan: PlannedEvent, language: string) =>
    localTime(plan.event.timestamp ?? 0, findZone(world, userId, [plan])).toLocaleString(language, {
      weekday: 'short',
    })
  notifyPeople(world, {
    body: [
      sorted.map(plan => `${plan.event.name} (${weekdayOf(plan, 'en-US')})`).join(', '),
      sorted.map(plan => `${plan.event.name}（${weekdayOf(plan, 'ja-JP')}）`).join('、'),
    ],
    channelId,
    deepLink: ZorviLinks.MyEvents(),
    notificationType: 'Event_WeeklyEventReminder',
    title: ['Your week', '今週の予定'],
    userIds: [userId],
  })
}

const remind = {dayOf: remindOfDay, weekly: remindOfWeek}

/** Sends the reminders to everybody now, at any time of day. */
export function sendReminders(world: World, kind: Reminder, now = Date.now()) {
  for (const [userId, plans] of collectPlans(world, now)) remind[kind](world, userId, plans, now)
}

const sentPath = (userId: string) => `sentReminders/${userId}`
const weekSentPath = (userId: string) => `sentWeeklyReminders/${userId}`

/** The value of `sentPath` after the reminders of this hour, such as "2026-12-30T07 Asia/Tokyo". */
const describeHour = (time: Temporal.ZonedDateTime) =>
  `${time.toPlainDateTime().toString().slice(0, 13)} ${time.timeZoneId}`

/** Sends the reminders of users whose reminder hour it is, once. Safe to run at any interval. */
export function sendDueReminders(world: World, now = Date.now()) {
  for (const [userId, plans] of collectPlans(world, now)) {
    const here = localTime(now, findZone(world, userId, plans))
    const isEvening = here.hour === reminderHours.evening
    const isMorning = here.hour === reminderHours.morning
    const last = world.database.read<string>(sentPath(userId)) ?? ''
    const [, lastZone = here.timeZoneId] = last.split(' ')
    const hasTravelled = lastZone !== here.timeZoneId
    const hour = describeHour(here)
    if (!(isEvening || isMorning || hasTravelled) || last === hour) continue
    world.database.write({[sentPath(userId)]: hour})
    remindOfDay(world, userId, plans, now, {hasTravelled, isEvening})
    // After a flight to the west, the same Monday morning may begin again.
    const weekSentAt = world.database.read<number>(weekSentPath(userId)) ?? 0
    if (here.dayOfWeek !== 1 || !isMorning || now - weekSentAt < 2 * DAY) continue
    world.database.write({[weekSentPath(userId)]: now})
    remindOfWeek(world, userId, plans, now)
  }
}

/**
 * Whether the user has been reminded of the event, or it was moved after its reminder would have been sent.
 * Nobody expects an event that is over.
 */
function wasReminded(world: World, userId: string, plan: PlannedEvent, now: number) {
  const {database} = world
  if (hasEnded(plan.event, now)) return false
  const reminded = database.read<Reminded[string]>(`${remindedPath(userId)}/${plan.eventId}`)
  if (reminded === true || Number(reminded) > now) return true
  const zone = findZone(world, userId, [plan])
  const reminderTime = findReminderTime(plan, zone)
  return (
    reminderTime.add({hours: 1}).epochMilliseconds <= now ||
    database.read(sentPath(userId)) === describeHour(reminderTime)
  )
}

/**
 * Removes reminders of an event that was moved. Returns the users who were reminded of the old time and place,
 * or missed the reminder, and have to know the new ones.
 */
export function correctReminders(
  world: World,
  event: EventRecord,
  before: EventRecord,
  now = Date.now(),
) {
  const misinformed = new Set<string>()
  const {eventId = ''} = event
  if (!isMoved(event, before)) return misinformed
  removeReminders(world.database, eventId)
  // Includes people who have registered since the reminders of the old date.
  const plans = [event, before].map(one => ({event: one, eventId}))
  for (const userId of listReminded(world.database, {event, eventId})) {
    if (!plans.some(one => wasReminded(world, userId, one, now))) continue
    misinformed.add(userId)
    world.database.write({[`${remindedPath(userId)}/${eventId}`]: true})
  }
  // A host who chooses a date in the past by mistake will correct it. These users are notified then.
  return hasEnded(event, now) ? new Set<string>() : misinformed
}
