import {historyStart, isParticipant, mayDelete, maySee} from '../chat/chatRights.ts'
import type {ThreadAccess} from '../chat/chatRights.ts'
import {findThread, isOpen, isTopic, messagePath} from '../chat/threads.ts'
import type {Message} from '../chat/threads.ts'
import {isRecord} from '../checks.ts'
import {readPermissions} from '../records/membership.ts'
import {both, isPastTime, member, nobody, self, time, written} from './conditions.ts'
import type {AccessRequest, AccessRule, Condition} from './conditions.ts'

type May = (place: ThreadAccess, request: AccessRequest) => boolean

/** Whoever may do something in the conversation that the path names. */
const whoever =
  (may: May): Condition =>
  request => {
    const {
      ids: {thread: threadId = ''},
      person,
      world: {database},
    } = request
    const thread = findThread(database, threadId)
    return thread !== null && may({database, person, thread, threadId}, request)
  }

const viewer = whoever(maySee)
/** What was said before somebody came to a private conversation stays among those who were there. */
const readerBy = (timeField: string) =>
  whoever((place, {query}) => {
    const start = historyStart(place)
    const isSinceThen = query.i === timeField && typeof query.sp === 'number' && query.sp >= start
    return maySee(place) && (start === 0 || isSinceThen)
  })
export const participant = whoever(place => isParticipant(place) && maySee(place))
/** Otherwise people would let themselves into private chats. */
const ofOpenChat = whoever(place => isOpen(place.thread) && !isTopic(place.thread) && maySee(place))
const ofOwnTopic = whoever(({thread}, {group}) => isTopic(thread) && thread.communityId === group)

/** Names one's own message; "CHAT" as its type would wipe the whole chat from every device. */
const ownDeletion = whoever((place, {ids, value}) => {
  if (!isRecord(value) || 'type' in value || value.ownerId !== place.person?.userId) return false
  if (!isPastTime(value.timestamp)) return false
  // Nobody hides what others have deleted from devices that were away.
  const known = place.database.read<{messageId?: string}>(
    `deletions/privateChatScoped/${place.threadId}/${ids.deletion}`,
  )
  if (known && known.messageId !== value.messageId) return false
  if (typeof value.messageId !== 'string' || isTopic(place.thread)) return false
  const path = `${messagePath(place.threadId, place.thread)}/${value.messageId}`
  const message = place.database.read<Message>(path)
  return message !== null && maySee(place) && mayDelete(place, message.ownerId)
})

/** Of a topic that is still there: a late edit must not bring a deleted one back. */
const topicEditor: Condition = ({
  group,
  ids: {thread: threadId = ''},
  person,
  world: {database},
}) => {
  const topic = database.read<{ownerId?: string}>(
    `communities/${group}/communityThreads/${threadId}`,
  )
  if (!topic || !person) return false
  const {admin, topicsCreate} = readPermissions(database, group, person.userId)
  return admin === true || (topicsCreate === true && topic.ownerId === person.userId)
}
const text = written(value => typeof value === 'string')
const name = written(value => typeof value === 'string' && value.trim() !== '')
const ownId: Condition = ({person, value}) => value === person?.userId

const topicFields = (fields: string, who: Condition): AccessRule => [
  `communities/$group/communityThreads/$thread/${fields}`,
  member,
  both(member, topicEditor, who),
]

const zero = written(value => value === 0)

const readMarks = (chats: string): AccessRule[] => [
  [`userChatState/${chats}/$user`, self, nobody],
  [
    `userChatState/${chats}/$user/$thread/lastReadTimestamp|notificationSettings`,
    self,
    both(self, participant),
  ],
  [`userChatState/${chats}/$user/$thread/unreadCount`, self, both(self, participant, zero)],
]

export const chatAccess: readonly AccessRule[] = [
  ['messages|threadMembers|threadStateShared|threadUpdates/$group', member, nobody],
  topicFields('heroImageUrl|notes', text),
  topicFields('lastUpdateTimestamp', time),
  topicFields('lastUpdateUserId', ownId),
  topicFields('name', name),
  ['threadState/$user', self, nobody],
  [
    'threadState/$user/$group/$thread/currentState|lastReadTimestamp|notificationSettings',
    self,
    both(self, member, ofOwnTopic),
  ],
  // The group sees since when somebody takes part.
  [
    'threadState/$user/$group/$thread/currentStateTimestamp',
    self,
    both(self, member, ofOwnTopic, time),
  ],
  ['chatMembers|reactions/$thread', viewer, nobody],
  ['chatLinkPreviews|chatMessages/$thread', readerBy('createdAt'), nobody],
  ['chatPhotos/$thread', readerBy('creationTimestamp'), nobody],
  ['chatUpdates/$thread', readerBy('updateTimestamp'), nobody],
  ['polls/byChat/$thread', readerBy('createdAt'), nobody],
  ['chatMembers/$thread/members/$user/joinTimestamp', viewer, both(self, ofOpenChat, time)],
  ['deletions/privateChatScoped/$thread', viewer, nobody],
  ['deletions/privateChatScoped/$thread/$deletion', viewer, ownDeletion],
  ['chatLookup/$user', self, nobody],
  ...readMarks('benefit|direct|event|group|support'),
  ...readMarks('community/$group'),
]
