import {makeRenditions} from '../media/renditions.ts'
import {storeFile} from '../media/storedFiles.ts'
import {newId} from '../signIn/Accounts.ts'
import type {World} from '../World.ts'
import {localTime} from './clock.ts'
import {drawPhotoCard, width} from './drawCards.ts'
import {readEvent} from './eventRecords.ts'
import type {EventRecord} from './eventRecords.ts'

/** In the language of the event's name, at the clock of its place. */
function describeTimeAndPlace({
  location,
  locationData,
  name = '',
  timestamp,
  timezone = '',
}: EventRecord) {
  const language = /[\u3040-\u9fff]/.test(name) ? 'ja-JP' : 'en-US'
  const start = timestamp
    ? localTime(timestamp, timezone).toLocaleString(language, {
        day: 'numeric',
        hour: 'numeric',
        minute: '2-digit',
        month: 'short',
        weekday: 'short',
      })
    : ''
  return [start, location || locationData?.label || ''].filter(Boolean)
}

/** The pictures with which an event is shared. */
export async function drawFlyers(world: World, event: EventRecord, eventId: string) {
  const path = `events/v2/${eventId}`
  const details = describeTimeAndPlace(event)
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
    return makeRenditions(world, file, {height, width})
  }
  const [square, vertical] = await Promise.all([draw(width), draw(1920)])
  // The next who asks gets one with what was changed meanwhile.
  const current = readEvent(world.database, eventId)
  if (current?.name !== event.name || current?.image !== event.image) return
  world.database.write({
    [`${path}/promotionImage`]: square,
    [`${path}/promotionImageVertical`]: vertical,
    [`${path}/promotionMediaStatus`]: square ? 'ok' : 'disabled',
  })
}
