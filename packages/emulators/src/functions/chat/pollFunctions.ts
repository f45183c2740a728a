import {longestPollOption} from '../../../../components/src/model/chat/chatRecords.ts'
import type {
  PollOptionRecord,
  PollRecord,
} from '../../../../components/src/model/chat/chatRecords.ts'
import {deletePoll, buildUnreadCountChanges} from '../../chat/deleteMessage.ts'
import {mayDelete, mayWrite} from '../../chat/chatRights.ts'
import {isFlags} from '../../chat/validMessage.ts'
import {buildActivityChanges, notifyOfMessage} from '../../chat/storeMessage.ts'
import {isTopic} from '../../chat/threads.ts'
import {isNumericKey, isRecord} from '../../checks.ts'
import {permissionDenied, FunctionError, invalidArgument} from '../../FunctionError.ts'
import {memberFields, readSettings} from '../../records/people.ts'
import {readId, readNumber, readText, requirePerson} from '../callable.ts'
import type {Call, Callables, Payload} from '../callable.ts'
import {enforceMessageLimits} from './enforceMessageLimits.ts'
import {requireThread} from './requireThread.ts'

type Votes = Record<string, Record<string, number>>

/** Calls contain only the poll's id. Its conversation is stored at `pollThreads`. */
function requirePoll(payload: Payload, call: Call) {
  requirePerson(call)
  const {database} = call.world
  const pollId = readId(payload, 'pollId')
  const threadId = database.read<string>(`pollThreads/${pollId}`)
  if (!threadId) throw new FunctionError('not-found', 'There is no such poll')
  const access = requireThread({threadId}, call)
  const path = `polls/byChat/${threadId}/${pollId}`
  return {path, access, poll: database.read<PollRecord>(path) ?? {}, pollId}
}

function readOptions({options}: Payload) {
  const entries = isRecord(options) ? Object.entries(options) : []
  const read = entries.map(([id, option]): [string, PollOptionRecord] => {
    const fields = isRecord(option) ? option : {}
    const text = readText(fields, 'text')
    if (!text || text.length > longestPollOption)
      throw invalidArgument('An option is empty or too long')
    return [id, {order: readNumber(fields, 'order'), text, votes: 0}]
  })
  if (read.some(([id]) => isNumericKey(id))) throw invalidArgument('An option’s id is a number')
  if (read.length < 2) throw invalidArgument('A poll needs two options')
  return Object.fromEntries(read)
}

/** Whether the poll belongs to the user, and nobody has voted yet. */
const isEditable = (poll: PollRecord | null, userId: string) =>
  poll?.createdBy === userId &&
  !poll.deleted &&
  Object.values(poll.options ?? {}).every(({votes}) => !votes)

export const pollCreateTypes = {
  poll: (payload, call) => {
    const input = isRecord(payload.poll) ? payload.poll : {}
    const pollId = readId(payload, 'pollId')
    const access = requireThread(input, call, 'chatId' in input ? 'chatId' : 'threadId')
    const {database, person, thread, threadId} = access
    if (!mayWrite(access) || ['chatDirect', 'support'].includes(thread.chatType)) {
      throw permissionDenied('The caller can’t create a poll here')
    }
    const question = readText(input, 'question')
    if (!question) throw invalidArgument('A poll needs a question')
    const path = `polls/byChat/${threadId}/${pollId}`
    if (database.read(`pollThreads/${pollId}`)) {
      if (!isEditable(database.read<PollRecord>(path), person.userId)) {
        throw new FunctionError('already-exists', 'The id is taken')
      }
      // The user may have edited the poll before a retry after a lost response.
      database.write({[`${path}/options`]: readOptions(input), [`${path}/question`]: question})
      return null
    }
    const {flags = {}} = input
    if (!isFlags(flags)) throw invalidArgument('The flags are invalid')
    const options = readOptions(input)
    enforceMessageLimits(call, access, false)
    const createdAt = Date.now()
    const poll = {
      ...(isTopic(thread) ? {communityId: thread.communityId, threadId} : {chatId: threadId}),
      createdAt,
      createdBy: person.userId,
      flags,
      options,
      question,
    }
    database.write({
      [`pollThreads/${pollId}`]: threadId,
      [path]: poll,
      ...buildActivityChanges(database, threadId, thread, person.userId, createdAt),
    })
    const suppressed = isRecord(flags) && flags.suppressAnnouncementEmail === true
    notifyOfMessage(call.world, threadId, pollId, {
      content: question,
      ...(suppressed && {flags: {suppressAnnouncementEmail: true}}),
      isPoll: true,
      ownerId: person.userId,
    })
    return null
  },
} satisfies Callables

export const pollFetchTypes = {
  poll: (payload, call) => {
    const {access, pollId} = requirePoll(payload, call)
    const {database} = access
    const votes = database.read<Votes>(`pollVotes/${pollId}`) ?? {}
    return Object.fromEntries(
      Object.entries(votes).map(([optionId, voters]) => [
        optionId,
        Object.entries(voters)
          .sort(([, one], [, other]) => one - other)
          .map(([userId]) => {
            const {fullName, profilePhotoUrl} = memberFields(readSettings(database, userId))
            return {fullName, profilePhotoUrl, userId}
          }),
      ]),
    )
  },
} satisfies Callables

export const pollUpdateTypes = {
  pollVote: (payload, call) => {
    const {path, access, poll, pollId} = requirePoll(payload, call)
    const {database, person} = access
    const optionId = readId(payload, 'optionId')
    if (poll.deleted || !poll.options?.[optionId])
      throw permissionDenied('The poll or its option doesn’t exist')
    const votePath = `pollVotes/${pollId}/${optionId}`
    const vote =
      payload.vote === true ? (database.read(`${votePath}/${person.userId}`) ?? Date.now()) : null
    database.write({[`${votePath}/${person.userId}`]: vote})
    // Devices fetch the votes again when this number changes.
    const votes = Object.keys(database.read<object>(votePath) ?? {}).length
    database.write({[`${path}/options/${optionId}/votes`]: votes})
    return null
  },
} satisfies Callables

export const pollRemoveTypes = {
  poll: (payload, call) => {
    const {access, poll, pollId} = requirePoll(payload, call)
    if (!mayDelete(access, poll.createdBy))
      throw permissionDenied('Only for the poll’s creator and leaders')
    // A repeated call after a lost response.
    if (poll.deleted) return null
    const {database, thread, threadId} = access
    deletePoll(
      database,
      threadId,
      pollId,
      buildUnreadCountChanges(database, threadId, thread, poll.createdAt),
    )
    return null
  },
} satisfies Callables
