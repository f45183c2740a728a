import {ZorviLinks} from '../../../components/src/model/navigation/links/ZorviLinks.ts'
import {DAY} from '../durations.ts'
import {localTime} from '../events/clock.ts'
import {readAllEvents, readAttendance} from '../events/eventRecords.ts'
import type {EventRecord} from '../events/eventRecords.ts'
import {groupOfGuest, isEventFor} from '../events/eventRights.ts'
import {listWaiting} from '../events/places.ts'
import {notifyOfEvent} from '../events/tellOfEvent.ts'
import {hasSettings} from '../records/people.ts'
import type {Told} from '../records/readerLanguage.ts'
import {zoneOfReader} from '../records/readerZone.ts'
import type {World} from '../World.ts'
import {wantsPush} from './notificationSwitches.ts'
import {notifyPeople} from './notifyPeople.ts'

type Reminder = 'dayOf' | 'weekly'
type Plan = {event: EventRecord; eventId: string}

/** In the morning, and once a week on Mondays, where the person is. */
const morning = 7

/** Who has told nothing of theirs is where their events are. */
const zoneOf = ({database}: World, userId: string, plans: readonly Plan[]) =>
  zoneOfReader(database, userId) ?? plans.find(({event}) => event.timezone)?.event.timezone ?? 'UTC'

/** What each person has a place at, or is interested in, and is still ahead. */
function collectPlans({database}: World, now: number) {
  const plans = new Map<string, Plan[]>()
  for (const {event, eventId} of readAllEvents(database)) {
    if (event.isDraft || event.canceled || (event.timestamp ?? 0) <= now) continue
    const attendance = readAttendance(database, eventId)
    const waiting = new Set(listWaiting(event, attendance))
    for (const [userId, {going}] of Object.entries(attendance)) {
      const isComing = going === 'yes' || going === 'maybe'
      // The hosts keep the paid places also of those whose account is gone.
      if (!isComing || waiting.has(userId) || !hasSettings(database, userId)) continue
      // Whoever has left the group was interested once.
      if (!isEventFor(database, eventId, event, userId)) continue
      plans.set(userId, [...(plans.get(userId) ?? []), {event, eventId}])
    }
  }
  return plans
}

const describeDay = ({event}: Plan, zone: string): Told => {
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

function remindOfDay(world: World, userId: string, plans: readonly Plan[], now: number) {
  const zone = zoneOf(world, userId, plans)
  for (const plan of findToday(plans, zone, now)) {
    notifyOfEvent(
      world,
      {...plan.event, eventId: plan.eventId},
      {
        body: describeDay(plan, zone),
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
  const coming = plans.filter(({event}) => {
    const communityId = groupOfGuest(database, event, userId)
    return (event.timestamp ?? 0) < weekEnd && wantsPush(database, userId, {channelId, communityId})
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
