import {ThreadUpdateType} from '../../../components/src/model/chat/chatRecords.ts'
import type {ThreadUpdate} from '../../../components/src/model/chat/chatRecords.ts'
import type {Database} from '../database/Database.ts'
import {HOUR} from '../durations.ts'
import {hasEnded, readAnswer, readEvent} from '../events/eventRecords.ts'
import {buildThreadUpdate} from './participants.ts'

/** Updates that an event's chat shows between the messages. */

const eventThread = {chatType: 'chatEvent'}

export const postEventUpdate = (database: Database, eventId: string, updateTriggerUserId: string) =>
  database.write(
    buildThreadUpdate(eventId, eventThread, {updateTriggerUserId, updateType: 'event_updated'}),
  )

/**
 * Posts updates about new photos in the event's album: at most two per hour, one for the first person and one
 * for them and all others.
 */
export function postAlbumUpdate(database: Database, eventId: string, updateTriggerUserId: string) {
  const postedUpdates = Object.values(
    database.read<Record<string, ThreadUpdate>>(`chatUpdates/${eventId}`) ?? {},
  )
  const recentAlbumUpdates = postedUpdates.filter(
    ({updateTimestamp = 0, updateType}) =>
      updateType?.startsWith('media_album') && updateTimestamp > Date.now() - HOUR,
  )
  const isMentioned = recentAlbumUpdates.some(
    update =>
      update.updateTriggerUserId === updateTriggerUserId ||
      update.updateType === ThreadUpdateType.MEDIA_ALBUM_ENTRIES_ADDED_BY_MANY,
  )
  if (isMentioned) return
  const updateType =
    recentAlbumUpdates.length > 0
      ? ThreadUpdateType.MEDIA_ALBUM_ENTRIES_ADDED_BY_MANY
      : ThreadUpdateType.MEDIA_ALBUM_ENTRIES_ADDED_BY_ONE
  database.write(buildThreadUpdate(eventId, eventThread, {updateTriggerUserId, updateType}))
}

/** Users by event id and number of attended events. */
type MilestonesByEvent = Record<string, Record<string, Record<string, true>>>

/** After an event has ended, posts an update for each milestone that its attendees have reached there. */
export function postMilestones(database: Database, now = Date.now()) {
  for (const [eventId, counts] of Object.entries(
    database.read<MilestonesByEvent>('eventMilestones') ?? {},
  )) {
    const event = readEvent(database, eventId)
    if (event && !hasEnded(event, now)) continue
    const updates = Object.entries(counts).flatMap(([count, reached]) => {
      // Banned users and deleted accounts are no longer checked in.
      const present = Object.keys(reached).filter(
        userId => readAnswer(database, eventId, userId)?.checkedIn,
      )
      if (present.length === 0) return []
      const userIds = Object.fromEntries(present.map(userId => [userId, true as const]))
      return [
        buildThreadUpdate(eventId, eventThread, {
          updateMetadata: {checkInCount: Number(count), userIds},
          updateType: 'checkin_milestone_achieved',
        }),
      ]
    })
    database.write({
      ...(event && Object.assign({}, ...updates)),
      [`eventMilestones/${eventId}`]: null,
    })
  }
}
