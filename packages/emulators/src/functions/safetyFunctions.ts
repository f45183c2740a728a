import {Addresses} from '../../../components/src/config/settings.ts'
import {removeFromUnansweredChats} from '../chat/unansweredChats.ts'
import {addToChat, removeFromChat} from '../chat/participants.ts'
import {findThread} from '../chat/threads.ts'
import {removeFromEventsOfHost} from '../events/leaveEvents.ts'
import {FunctionError} from '../FunctionError.ts'
import {newKey} from '../ids.ts'
import {withdrawInvitations} from '../leaving/withdrawInvitations.ts'
import {readId, readText, requirePerson} from './callable.ts'
import type {Callables} from './callable.ts'

export const safetyFunctions = {
  'trustSafety-reportIssue': (payload, call) => {
    const {userId} = requirePerson(call)
    const entityId = readId(payload, 'entityId')
    const entityType = readText(payload, 'entityType')
    call.world.database.write({
      [`issueReports/${newKey()}`]: {
        entityId,
        entityType,
        reporterId: userId,
        timestamp: Date.now(),
      },
    })
    // The app promises that the support team will investigate.
    const report = `Report about the ${entityType} ${entityId}, from the user ${userId}`
    call.world.sendMail(Addresses.support, report)
    return null
  },
} satisfies Callables

/**
 * The direct chat that a user has left by blocking the other one. It isn't kept in `chatLookup`: devices drop
 * the chat's partner when it is left, and load them again only when that entry is written.
 */
const blockedChatPath = (userId: string, otherId: string) => `blockedChats/${userId}/${otherId}`

export const blockCreateTypes = {
  /** Blocks a user, removes the caller from their direct chat and returns its id. */
  userBlock: (payload, call) => {
    const person = requirePerson(call)
    const userId = readId(payload, 'userId')
    if (userId === person.userId) {
      throw new FunctionError('invalid-argument', 'Users can’t block themselves')
    }
    const {database} = call.world
    database.write({[`userBlocks/${person.userId}/${userId}`]: Date.now()})
    const threadId = database.read<string>(`chatLookup/${person.userId}/${userId}`)
    const thread = threadId && findThread(database, threadId)
    if (thread) {
      removeFromChat(database, threadId, thread, person.userId)
      database.write({[blockedChatPath(person.userId, userId)]: threadId})
    }
    removeFromUnansweredChats(database, userId, id => id === person.userId)
    withdrawInvitations(database, userId, [person.userId])
    removeFromEventsOfHost(call.world, person.userId, userId)
    return threadId
  },
} satisfies Callables

export const blockRemoveTypes = {
  userBlock: (payload, call) => {
    const person = requirePerson(call)
    const userId = readId(payload, 'userId')
    const {database} = call.world
    database.write({[`userBlocks/${person.userId}/${userId}`]: null})
    const path = blockedChatPath(person.userId, userId)
    const threadId = database.read<string>(path)
    const thread = threadId && findThread(database, threadId)
    if (thread) {
      database.write({[path]: null, [`chatLookup/${person.userId}/${userId}`]: threadId})
      addToChat(database, threadId, thread, [person.userId])
    }
    return null
  },
} satisfies Callables
