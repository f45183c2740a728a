import {isDeepStrictEqual} from 'node:util'
import {describePlace} from '../../../components/src/model/events/rules/describePlace.ts'
import type {BilingualText} from '../records/readerLanguage.ts'
import {describeStart} from './describeStart.ts'
import type {EventRecord} from './eventRecords.ts'

const hasNewTime = (event: EventRecord, before: EventRecord) => event.timestamp !== before.timestamp

export const hasNewLocation = (event: EventRecord, before: EventRecord) =>
  (event.location || '') !== (before.location || '') ||
  !isDeepStrictEqual(event.locationData || null, before.locationData || null)

/** Whether the event's time or place has changed, so that attendees have to know. */
export const isMoved = (event: EventRecord, before: EventRecord) =>
  hasNewTime(event, before) || hasNewLocation(event, before)

/** Describes the new place of an event whose location was removed. */
export const describeMissingPlace = ({video}: EventRecord): BilingualText =>
  video
    ? ['This event now takes place online', 'オンライン開催になりました']
    : ['The location is to be announced', '場所は未定になりました']

function describeLocation(event: EventRecord): BilingualText {
  const place = describePlace(event)
  return place ? [`New place: ${place}`, `新しい場所：${place}`] : describeMissingPlace(event)
}

/**
 * Describes the new time and place, as far as they have changed. Times are in the reader's time zone. Readers on
 * the waitlist are reminded of it, because the text replaces earlier ones in their Activity.
 */
export function describeMove(
  event: EventRecord,
  before: EventRecord,
  {isWaiting, zone}: {isWaiting: boolean; zone: string},
): BilingualText {
  const start = (isJapanese: boolean) => describeStart(event, zone, isJapanese)
  const news: BilingualText[] = [
    ...(hasNewTime(event, before)
      ? [[`New time: ${start(false)}`, `新しい日時：${start(true)}`] as const]
      : []),
    ...(hasNewLocation(event, before) ? [describeLocation(event)] : []),
    ...(isWaiting ? [['You are on the waitlist', 'キャンセル待ち中です'] as const] : []),
  ]
  return [news.map(([english]) => english).join('. '), news.map(([, text]) => text).join('。')]
}
