import {historyStart, isParticipant, mayDelete, maySee} from '../chat/chatRights.ts'
import type {ThreadAccess} from '../chat/chatRights.ts'
import {findThread, isOpen, isTopic, messagePath} from '../chat/threads.ts'
import type {Message} from '../chat/threads.ts'
import {isRecord} from '../checks.ts'
import {readPermissions} from '../records/membership.ts'
import {
  allOf,
  isPastOrNow,
  member,
  nobody,
  self,
  isPastTimestamp,
  valueMatches,
} from './conditions.ts'
import type {AccessRequest, AccessRule, Condition} from './conditions.ts'

type ThreadCheck = (place: ThreadAccess, request: AccessRequest) => boolean

/** Applies a check to the conversation in the path. */
const threadAllows =
  (may: ThreadCheck): Condition =>
  request => {
    const {
      ids: {thread: threadId = ''},
      person,
      world: {database},
    } = request
    const thread = findThread(database, threadId)
    return thread !== null && may({database, person, thread, threadId}, request)
  }

const threadViewer = threadAllows(maySee)
/** Participants of a private conversation can't read messages from before they joined. */
const canReadSince = (timeField: string) =>
  threadAllows((place, {query}) => {
    const start = historyStart(place)
    const isSinceThen = query.i === timeField && typeof query.sp === 'number' && query.sp >= start
    return maySee(place) && (start === 0 || isSinceThen)
  })
export const participant = threadAllows(place => isParticipant(place) && maySee(place))
/** Private chats are excluded: users could add themselves to one. */
const canJoinChat = threadAllows(
  place => isOpen(place.thread) && !isTopic(place.thread) && maySee(place),
)
const isTopicOfGroup = threadAllows(
  ({thread}, {group}) => isTopic(thread) && thread.communityId === group,
)

/**
 * Allows the deletion of one message. A record with the type "CHAT" would delete the whole chat on every
 * device.
 */
const canDeleteMessage = threadAllows((place, {ids, value}) => {
  if (!isRecord(value) || 'type' in value || value.ownerId !== place.person?.userId) return false
  if (!isPastOrNow(value.timestamp)) return false
  // An existing deletion keeps its message id: devices that are offline still have to apply it.
  const known = place.database.read<{messageId?: string}>(
    `deletions/privateChatScoped/${place.threadId}/${ids.deletion}`,
  )
  if (known && known.messageId !== value.messageId) return false
  if (typeof value.messageId !== 'string' || isTopic(place.thread)) return false
  const path = `${messagePath(place.threadId, place.thread)}/${value.messageId}`
  const message = place.database.read<Message>(path)
  return message !== null && maySee(place) && mayDelete(place, message.ownerId)
})

/** The topic has to exist, so that a late edit doesn't recreate a deleted one. */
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
const isTextValue = valueMatches(value => typeof value === 'string')
const isNonBlankText = valueMatches(value => typeof value === 'string' && value.trim() !== '')
const isOwnUserId: Condition = ({person, value}) => value === person?.userId

const topicFields = (fields: string, who: Condition): AccessRule => [
  `communities/$group/communityThreads/$thread/${fields}`,
  member,
  allOf(member, topicEditor, who),
]

const isZero = valueMatches(value => value === 0)

const chatStateRules = (chats: string): AccessRule[] => [
  [`userChatState/${chats}/$user`, self, nobody],
  [
    `userChatState/${chats}/$user/$thread/lastReadTimestamp|notificationSettings`,
    self,
    allOf(self, participant),
  ],
  [`userChatState/${chats}/$user/$thread/unreadCount`, self, allOf(self, participant, isZero)],
]

export const chatAccess: readonly AccessRule[] = [
  ['messages|threadMembers|threadStateShared|threadUpdates/$group', member, nobody],
  topicFields('heroImageUrl|notes', isTextValue),
  topicFields('lastUpdateTimestamp', isPastTimestamp),
  topicFields('lastUpdateUserId', isOwnUserId),
  topicFields('name', isNonBlankText),
  ['threadState/$user', self, nobody],
  [
    'threadState/$user/$group/$thread/currentState|lastReadTimestamp|notificationSettings',
    self,
    allOf(self, member, isTopicOfGroup),
  ],
  // Members can see when somebody joined a topic.
  [
    'threadState/$user/$group/$thread/currentStateTimestamp',
    self,
    allOf(self, member, isTopicOfGroup, isPastTimestamp),
  ],
  ['chatMembers|reactions/$thread', threadViewer, nobody],
  ['chatLinkPreviews|chatMessages/$thread', canReadSince('createdAt'), nobody],
  ['chatPhotos/$thread', canReadSince('creationTimestamp'), nobody],
  ['chatUpdates/$thread', canReadSince('updateTimestamp'), nobody],
  ['polls/byChat/$thread', canReadSince('createdAt'), nobody],
  [
    'chatMembers/$thread/members/$user/joinTimestamp',
    threadViewer,
    allOf(self, canJoinChat, isPastTimestamp),
  ],
  ['deletions/privateChatScoped/$thread', threadViewer, nobody],
  ['deletions/privateChatScoped/$thread/$deletion', threadViewer, canDeleteMessage],
  ['chatLookup/$user', self, nobody],
  ...chatStateRules('benefit|direct|event|group|support'),
  ...chatStateRules('community/$group'),
]
