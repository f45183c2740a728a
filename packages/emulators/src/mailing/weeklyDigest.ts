import {ZorviLinks} from '../../../components/src/model/navigation/links/ZorviLinks.ts'
import {preventAutoLinks} from '../content/escapeText.ts'
import {DAY} from '../durations.ts'
import {localTime} from '../events/localTime.ts'
import {describeStart} from '../events/describeStart.ts'
import {listUpcomingEvents} from '../events/upcomingEvents.ts'
import {readGroup, zoneOfGroup} from '../records/groups.ts'
import {inLanguage, readsJapanese, type BilingualText} from '../records/readerLanguage.ts'
import {zoneOfReader} from '../records/readerZone.ts'
import type {World} from '../World.ts'
import {filterMailRecipients, listMailable} from './mailableMembers.ts'

/** Sundays at 9, in the group's time zone. */
const sendingWeekday = 7
const sendingHour = 9

/** Further events are only listed if they start before the next digest. */
const minEvents = 10

/** The digest for one user, or null without upcoming events. */
function composeDigest(world: World, groupId: string, userId: string) {
  const {database} = world
  const zone = zoneOfReader(database, userId)
  const isJapanese = readsJapanese(database, userId)
  const nextDigest = Date.now() + 7 * DAY
  const upcoming = listUpcomingEvents(database, groupId, userId).filter(
    ({event: {timestamp = 0}}, index) => index < minEvents || timestamp < nextDigest,
  )
  if (upcoming.length === 0) return null
  const lines = upcoming.map(({event, eventId}) => {
    const start = describeStart(
      event,
      zone || event.timezone || zoneOfGroup(database, groupId),
      isJapanese,
    )
    return `${start}: ${preventAutoLinks(event.name ?? '')} ${world.pageOrigin}${ZorviLinks.Event_Details(groupId, eventId)}`
  })
  const name = preventAutoLinks(readGroup(database, groupId)?.communityName ?? '')
  const title = inLanguage([`Coming up in ${name}`, `${name}の今後のイベント`], isJapanese)
  return [title, ...lines].join('\n')
}

const nothingToSend: BilingualText = [
  'No events are coming up: members get no e-mail.',
  '今後のイベントがないため、メンバーにメールは届きません。',
]

/** Sends a leader the digest as a preview, or a message that no events are coming up. */
export const sendDigestPreview = (
  world: World,
  groupId: string,
  {email, userId}: {email: string; userId: string},
) => {
  const digest =
    composeDigest(world, groupId, userId) ??
    inLanguage(nothingToSend, readsJapanese(world.database, userId))
  world.sendMail(email, digest)
}

/** Sends a group's digest immediately. */
export function sendDigest(world: World, groupId: string) {
  if (world.database.read(`communities/${groupId}/settings/eventDigestEmail`) === false) return
  for (const {email, userId} of listMailable(world.database, groupId)) {
    const digest = composeDigest(world, groupId, userId)
    // Checks the limit for unconfirmed addresses last, so that only sent mails count.
    if (digest && filterMailRecipients(world, [userId]).length > 0) world.sendMail(email, digest)
  }
}

/** Sends the digest once to each group where it is Sunday morning. Safe to run at any interval. */
export function sendDueDigests(world: World, now = Date.now()) {
  const {database} = world
  for (const groupId of Object.keys(database.read<object>('communities') ?? {})) {
    const localNow = localTime(now, zoneOfGroup(database, groupId))
    const today = localNow.toPlainDate().toString()
    const path = `sentDigests/${groupId}`
    if (
      localNow.dayOfWeek !== sendingWeekday ||
      localNow.hour < sendingHour ||
      database.read(path) === today
    )
      continue
    database.write({[path]: today})
    sendDigest(world, groupId)
  }
}
