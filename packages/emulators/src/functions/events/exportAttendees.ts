import {joinMessageAndNote} from '../../../../components/src/model/events/eventRecords.ts'
import type {Database} from '../../database/Database.ts'
import {hostIds, readAttendance} from '../../events/eventRecords.ts'
import type {Attendance, EventRecord} from '../../events/eventRecords.ts'
import {findNote} from '../../events/attendeeNotes.ts'
import {listShownAsWaiting, listTypes} from '../../events/places.ts'
import {FunctionError} from '../../FunctionError.ts'
import {isLeader} from '../../records/membership.ts'
import {deletedAccountName, hasSettings} from '../../records/people.ts'
import {inLanguage, type BilingualText} from '../../records/readerLanguage.ts'
import {readText, requirePerson} from '../callable.ts'
import type {Call, Payload} from '../callable.ts'
import {requireConfirmedEmail} from '../requireConfirmedEmail.ts'
import {toSpreadsheet} from '../toSpreadsheet.ts'
import {requireEvent} from './requireEvent.ts'

/** Also the name of a new event's first registration type, in the host's language. */
const goingTexts: BilingualText = ['Going', '参加']

const answerTexts: Readonly<Record<string, BilingualText>> = {
  invited: ['Invited', '招待中'],
  maybe: ['Interested', '興味あり'],
  no: ['Not going', '不参加'],
  yes: goingTexts,
}

const waitlisted = ['Waitlist', 'キャンセル待ち'] as const

const titles = {
  en: ['Name', 'Guest of', 'Answer', 'Registration', 'Checked in', 'Message'],
  ja: ['名前', '申込者（ゲストの場合）', '回答', '参加登録の種類', 'チェックイン', 'メッセージ'],
}

/** Yields one row per person. Guests follow the user who registered them. */
function* listRows(
  database: Database,
  event: EventRecord,
  attendance: Record<string, Attendance>,
  isJapanese: boolean,
) {
  const types = listTypes(event)
  const waiting = new Set(listShownAsWaiting(event, attendance))
  const mark = (isPresent: boolean | undefined) => (isPresent ? '✓' : '')
  // Once the event has started, hosts count as present, as in the check-in list. They can't be checked in.
  const hosts = (event.timestamp ?? 0) <= Date.now() ? hostIds(event) : []
  for (const [userId, person] of Object.entries(attendance)) {
    const {checkedIn, going = '', guests, message, registrationTypeId} = person
    const isDeleted = !person.fullName && !hasSettings(database, userId)
    const fullName = isDeleted ? inLanguage(deletedAccountName, isJapanese) : person.fullName
    const note = findNote(database, event.eventId ?? '', userId)
    const words = joinMessageAndNote({message, note})
    const answer =
      (waiting.has(userId) ? waitlisted : answerTexts[going])?.[isJapanese ? 1 : 0] ?? ''
    const typeName = types.find(({id}) => id === registrationTypeId)?.name ?? ''
    const type = goingTexts.includes(typeName) ? inLanguage(goingTexts, isJapanese) : typeName
    yield [fullName, '', answer, type, mark(checkedIn || hosts.includes(userId)), words]
    for (const guest of Object.values(guests ?? {})) {
      yield [guest.fullName, fullName, answer, type, mark(guest.checkedIn), '']
    }
  }
}

/** Sends the attendance list to an admin by e-mail. */
export function exportAttendees(payload: Payload, call: Call) {
  const person = requirePerson(call)
  const {event, eventId} = requireEvent(payload, call)
  const {database, sendMail} = call.world
  const isAdmin = event.communityId
    ? isLeader(database, event.communityId, person)
    : event.ownerId === person.userId
  if (!isAdmin) throw new FunctionError('permission-denied', 'Only for admins')
  const email = requireConfirmedEmail(call, 'mailedTables')
  const isJapanese = readText(payload, 'locale').startsWith('ja')
  const rows = [
    titles[isJapanese ? 'ja' : 'en'],
    ...listRows(database, event, readAttendance(database, eventId), isJapanese),
  ]
  sendMail(email, `${event.name}\n${toSpreadsheet(rows)}`)
  return null
}
