import {ThreadUpdateType} from '../../../components/src/model/chat/chatRecords.ts'
import type {ThreadUpdate} from '../../../components/src/model/chat/chatRecords.ts'
import type {Database} from '../database/Database.ts'
import {HOUR} from '../durations.ts'
import {hasEnded, readAnswer, readEvent} from '../events/eventRecords.ts'
import {describeUpdate} from './participants.ts'

/** What happens to an event is told between the messages of its chat. */

const ofEvent = {chatType: 'chatEvent'}

export const postEventUpdate = (database: Database, eventId: string, updateTriggerUserId: string) =>
  database.write(
    describeUpdate(eventId, ofEvent, {updateTriggerUserId, updateType: 'event_updated'}),
  )

/** Whoever adds one picture after another is told of once. */
export function postAlbumUpdate(database: Database, eventId: string, updateTriggerUserId: string) {
  const told = Object.values(
    database.read<Record<string, ThreadUpdate>>(`chatUpdates/${eventId}`) ?? {},
  )
  const lately = told.filter(
    ({updateTimestamp = 0, updateType}) =>
      updateType?.startsWith('media_album') && updateTimestamp > Date.now() - HOUR,
  )
  if (lately.some(update => update.updateTriggerUserId === updateTriggerUserId)) return
  const updateType =
    lately.length > 0
      ? ThreadUpdateType.MEDIA_ALBUM_ENTRIES_ADDED_BY_MANY
      : ThreadUpdateType.MEDIA_ALBUM_ENTRIES_ADDED_BY_ONE
  database.write(describeUpdate(eventId, ofEvent, {updateTriggerUserId, updateType}))
}

/** By event id, then by how many events it makes for those who are named. */
type Reached = Record<string, Record<string, Record<string, true>>>

/** Once an event is over, those who have reached a milestone there are celebrated together. */
export function postMilestones(database: Database, now = Date.now()) {
  for (const [eventId, counts] of Object.entries(database.read<Reached>('eventMilestones') ?? {})) {
    const event = readEvent(database, eventId)
    if (event && !hasEnded(event, now)) continue
    const updates = Object.entries(counts).flatMap(([count, reached]) => {
      // Some may have been banned since, or have deleted their account.
      const present = Object.keys(reached).filter(
        userId => readAnswer(database, eventId, userId)?.checkedIn,
      )
      if (present.length === 0) return []
      const userIds = Object.fromEntries(present.map(userId => [userId, true as const]))
      return [
        describeUpdate(eventId, ofEvent, {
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
