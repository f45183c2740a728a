import {describePlace} from '../../../components/src/model/events/rules/describePlace.ts'
import type {Database, Path} from '../database/Database.ts'
import {newId} from '../ids.ts'
import {makeRenditions} from '../media/renditions.ts'
import {storeFile} from '../media/storedFiles.ts'
import {readGroup} from '../records/groups.ts'
import {runTasks} from '../runTasks.ts'
import type {World} from '../World.ts'
import {localTime} from './localTime.ts'
import {drawPhotoCard, cardWidth} from './drawCards.ts'
import {hasSameFlyer, readAllEvents, readEvent} from './eventRecords.ts'
import type {EventRecord} from './eventRecords.ts'

/**
 * Formats the event's start and location, in the language of its name and in its own time zone. Names the zone
 * if there is no location, because people join online events from other zones.
 */
function describeTimeAndPlace(event: EventRecord) {
  const {name = '', timestamp, timezone = ''} = event
  const language = /[\u3040-\u9fff]/.test(name) ? 'ja-JP' : 'en-US'
  const place = describePlace(event)
  const start = timestamp
    ? localTime(timestamp, timezone).toLocaleString(language, {
        day: 'numeric',
        hour: 'numeric',
        minute: '2-digit',
        month: 'short',
        timeZoneName: place ? undefined : 'short',
        weekday: 'short',
      })
    : ''
  return [start, place].filter(Boolean)
}

/** Draws the pictures with which an event is shared. */
async function drawFlyers(world: World, event: EventRecord, eventId: string) {
  const path = `events/v2/${eventId}`
  const details = describeTimeAndPlace(event)
  const readGroupName = () => readGroup(world.database, event.communityId ?? '')?.communityName
  const groupName = readGroupName()
  const draw = async (height: number) => {
    const picture = await drawPhotoCard(world, event, event.image ?? '', {details, height})
    if (!picture) return null
    const name = `events/${eventId}/flyer-${height}-${newId(6)}.png`
    const file = storeFile(world, {
      ...picture,
      bucket: 'flyers',
      name,
      ownerId: event.ownerId ?? '',
    })
    return makeRenditions(world, file, {height, width: cardWidth})
  }
  const [square, vertical] = await Promise.all([draw(cardWidth), draw(1920)])
  // Discards the pictures if the event or the group's name has changed in the meantime. The next request
  // draws new ones.
  const current = readEvent(world.database, eventId)
  if (!hasSameFlyer(current, event)) return
  if (readGroupName() !== groupName) return
  world.database.write({
    [`${path}/promotionImage`]: square,
    [`${path}/promotionImageVertical`]: vertical,
    [`${path}/promotionMediaStatus`]: square ? 'ok' : 'disabled',
  })
}

/** Draws the flyers in the background, after the request has been answered. */
export const startDrawingFlyers = (world: World, event: EventRecord, eventId: string) =>
  world.journal.afterCommit(async () => {
    try {
      await drawFlyers(world, event, eventId)
    } catch (error) {
      console.error('Drawing a flyer failed', error)
      runTasks(world, [
        ({database}) => database.write({[`events/v2/${eventId}/promotionMediaStatus`]: null}),
      ])
    }
  })

/** Migration: resets flyers that were being drawn when the server stopped. The next request draws them. */
export function resetUnfinishedFlyers({database}: World) {
  const pendingFlyers = readAllEvents(database).filter(
    ({event}) => event.promotionMediaStatus === 'pending',
  )
  database.write(
    Object.fromEntries(
      pendingFlyers.map(({eventId}) => [`events/v2/${eventId}/promotionMediaStatus`, null]),
    ),
  )
}

/**
 * Before-write hook: resets the flyers of a renamed group, since they show its name. The next request draws
 * new ones.
 */
export function resetOutdatedFlyers(
  database: Database,
  changes: readonly (readonly [Path, unknown])[],
): Record<string, null> {
  const renamedIds = new Set<string | undefined>()
  for (const [path, value] of changes) {
    const [area, groupId, field] = path
    const isName = area === 'communityProfiles' && field === 'communityName'
    if (isName && value !== database.get(path)) renamedIds.add(groupId)
  }
  if (renamedIds.size === 0) return {}
  return Object.fromEntries(
    readAllEvents(database)
      .filter(({event}) => event.promotionMediaStatus && renamedIds.has(event.communityId))
      .map(({eventId}) => [`events/v2/${eventId}/promotionMediaStatus`, null]),
  )
}
