import {removeFromChat} from '../chat/participants.ts'
import {findThread} from '../chat/threads.ts'
import type {Database} from '../database/Database.ts'
import {eventEnd, holdingGroupIds, readAllEvents, readAnswer} from './eventRecords.ts'
import {isShutOut} from './eventRights.ts'
import {readEventPayment} from './prices.ts'

const listAnswered = (database: Database, userId: string) =>
  readAllEvents(database).flatMap(({event, eventId}) => {
    const answer = readAnswer(database, eventId, userId)
    return answer ? [{answer, event, eventId, isOver: eventEnd(event) <= Date.now()}] : []
  })

const forgetAnswer = (database: Database, eventId: string, userId: string) =>
  database.write({[`eventAttendance/v2/${eventId}/${userId}`]: null})

/** Whoever was banned gives their places back, with the money, and is no longer part of the chats. */
export function banFromEvents(database: Database, groupId: string, userId: string) {
  for (const {event, eventId, isOver} of listAnswered(database, userId)) {
    if (!holdingGroupIds(event).includes(groupId) || !isShutOut(database, event, userId)) continue
    const thread = findThread(database, eventId)
    if (!isOver) forgetAnswer(database, eventId, userId)
    else if (thread) removeFromChat(database, eventId, thread, userId)
  }
}

/** Whoever deletes their account takes no place any more, and is charged for none. */
export function giveUpPlaces(database: Database, userId: string) {
  for (const {answer, event, eventId, isOver} of listAnswered(database, userId)) {
    const isPaid = readEventPayment(database, event, userId)?.status === 'paid'
    if (!isOver && !isPaid && !answer.hosting) forgetAnswer(database, eventId, userId)
  }
}
