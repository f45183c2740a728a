import {isDeepStrictEqual} from 'node:util'
import {describePlace} from '../../../components/src/model/events/rules/describePlace.ts'
import type {Database} from '../database/Database.ts'
import {readGroup, zoneOfGroup} from '../records/groups.ts'
import {inLanguage, readsJapanese, type BilingualText} from '../records/readerLanguage.ts'
import {zoneOfReader} from '../records/readerZone.ts'
import {describeStart} from './describeStart.ts'
import {readEvent} from './eventRecords.ts'
import type {EventRecord} from './eventRecords.ts'
import {findGroupForUser, isEventFor, isForRoles, isBannedFromEvent} from './eventRights.ts'
import {describeMissingPlace} from './moves.ts'

const changeLabels: readonly (readonly [
  label: BilingualText,
  fields: readonly (keyof EventRecord)[],
])[] = [
  [['name', 'イベント名'], ['name']],
  [['time', '日時'], ['timestamp']],
  [['end time', '終了日時'], ['timestampEnd']],
  [
    ['place', '場所'],
    ['location', 'locationData'],
  ],
  [['video link', 'ビデオ通話のリンク'], ['video']],
  [['description', '説明'], ['notes']],
  [['cover photo', 'カバー写真'], ['image']],
  [['registration questions', '参加登録時の質問'], ['attendeeQuestions']],
  [
    ['tickets', 'チケット'],
    ['currency', 'priceInCents', 'registrationTypes'],
  ],
  [['number of places', '定員'], ['attendanceCapacity']],
  [['hosts', 'ホスト'], ['hostUserIds']],
]

function describeChanges(
  database: Database,
  event: EventRecord,
  before: EventRecord,
): BilingualText | null {
  // The stored record has no null fields, like `before`.
  const saved = readEvent(database, event.eventId ?? '') ?? event
  const labels = changeLabels.flatMap(([label, fields]) =>
    fields.every(field => isDeepStrictEqual(saved[field] || null, before[field] || null))
      ? []
      : [label],
  )
  if (labels.length === 0) return null
  return [
    `Changed: ${labels.map(([english]) => english).join(', ')}`,
    `変更点：${labels.map(([, japanese]) => japanese).join('、')}`,
  ]
}

/** Anyone with the link can see an event, unless it is limited to roles. */
const maySeeDetails = (database: Database, event: EventRecord, userId: string) =>
  isEventFor(database, event.eventId ?? '', event, userId) ||
  (!isForRoles(event) && !isBannedFromEvent(database, event, userId))

const describeStartFor = (database: Database, event: EventRecord, userId: string) => {
  const groupId = findGroupForUser(database, event, userId) ?? ''
  const zone = zoneOfReader(database, userId) || event.timezone || zoneOfGroup(database, groupId)
  return describeStart(event, zone, readsJapanese(database, userId))
}

/** The line that a push about an event adds to the notification: the start. */
export const describeForPush = (database: Database, event: EventRecord, userId: string) =>
  maySeeDetails(database, event, userId) ? describeStartFor(database, event, userId) : ''

/**
 * The lines that an e-mail about an event adds to the notification: what has changed, the group, the start
 * in the reader's time zone, and the place.
 */
export function describeForMail(
  database: Database,
  event: EventRecord,
  userId: string,
  before?: EventRecord,
): string[] {
  const isJapanese = readsJapanese(database, userId)
  const groupId = findGroupForUser(database, event, userId) ?? ''
  const groupName = readGroup(database, groupId)?.communityName
  if (!maySeeDetails(database, event, userId)) return groupName ? [groupName] : []
  const changes = before && describeChanges(database, event, before)
  return [
    changes && inLanguage(changes, isJapanese),
    groupName,
    describeStartFor(database, event, userId),
    describePlace(event) ||
      (before && describePlace(before) && inLanguage(describeMissingPlace(event), isJapanese)),
  ].flatMap(line => line || [])
}

/**
 * The lines about an event in an invitation by e-mail: the group, the start and the place. Names the time
 * zone, because the recipient's is unknown.
 */
export function describeForInvitee(database: Database, event: EventRecord, senderId: string) {
  const groupId = findGroupForUser(database, event, senderId) ?? ''
  const zone = event.timezone || zoneOfReader(database, senderId) || zoneOfGroup(database, groupId)
  const isJapanese = readsJapanese(database, senderId)
  return [
    readGroup(database, groupId)?.communityName,
    describeStart(event, zone, isJapanese, {namesZone: true}),
    describePlace(event),
  ].flatMap(line => line || [])
}
