/*
 * Holds the access rules for group topics and for conversations under the chat paths. Most
 * conditions come from threadAllows, which loads the conversation named in the path and hands it
 * to a check from chatRights. Rights therefore follow the current state of the conversation, and a
 * request for one that can't be found is refused. Edits of a topic go through topicEditor instead,
 * which reads the topic's record and the user's permissions.
 */
import {
  historyStart,
  isParticipant,
  isTopicOwner,
  mayDelete,
  mayReadThread,
} from '../chat/chatRights.ts'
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

/**
 * The request comes second because some checks also need the group, the query or the written
 * value.
 */
type ThreadCheck = (access: ThreadAccess, request: AccessRequest) => boolean

/** Applies a check to the conversation in the path. */
const threadAllows =
  (check: ThreadCheck): Condition =>
  request => {
    const {
      ids: {thread: threadId = ''},
      person,
      world: {database},
    } = request
    const thread = findThread(database, threadId)
    // A conversation that doesn't exist is closed to everybody, so no check has to handle null.
    return thread !== null && check({database, person, thread, threadId}, request)
  }

/**
 * Enough for data without a history limit, such as members and reactions.
 */
const threadViewer = threadAllows(mayReadThread)
/** Participants of a private conversation can't read messages from before they joined. */
const canReadSince = (timeField: string) =>
  threadAllows((access, {query}) => {
    const start = historyStart(access)
    // The query must sort by the right time field and begin no earlier than the start. With a
    // start of 5000, a query from 5000 passes, while one from 4999 or one for the whole list is
    // refused.
    const isSinceThen = query.i === timeField && typeof query.sp === 'number' && query.sp >= start
    // A start of 0 means there is no limit, so any query will do.
    return mayReadThread(access) && (start === 0 || isSinceThen)
  })
export const participant = threadAllows(access => isParticipant(access) && mayReadThread(access))
/** Private chats are excluded: users could add themselves to one. */
const canJoinChat = threadAllows(
  access => isOpen(access.thread) && !isTopic(access.thread) && mayReadThread(access),
)
/**
 * Membership is checked for the group in the path. Without this comparison, a member of one group
 * could store state there for a topic of another.
 */
const isTopicOfGroup = threadAllows(
  ({thread}, {group}) => isTopic(thread) && thread.communityId === group,
)

/** Allows the deletion of one message. The type "CHAT" would delete the whole chat on every device. */
const canDeleteMessage = threadAllows((access, {ids, value}) => {
  // The deletion has to carry the user's own id as its owner, and any "type" field is refused
  // whatever its value.
  if (!isRecord(value) || 'type' in value || value.ownerId !== access.person?.userId) return false
  if (!isPastOrNow(value.timestamp)) return false
  // An existing deletion keeps its message id: devices that are offline still have to apply it.
  const existing = access.database.read<{messageId?: string}>(
    `deletions/privateChatScoped/${access.threadId}/${ids.deletion}`,
  )
  // If the stored deletion names m1, sending m1 again passes this step and m2 is refused.
  if (existing && existing.messageId !== value.messageId) return false
  // The id becomes part of a database path below, so it has to be text before it is used.
  if (typeof value.messageId !== 'string' || isTopic(access.thread)) return false
  const path = `${messagePath(access.threadId, access.thread)}/${value.messageId}`
  const message = access.database.read<Message>(path)
  // The stored message decides whose it is, not the request. If the message is already gone, its
  // owner is unknown and the deletion is refused.
  return message !== null && mayReadThread(access) && mayDelete(access, message.ownerId)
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
  // An admin may edit any topic of the group. Others need the right to create topics and must also
  // own this one, so losing topicsCreate ends their access to their own topics too.
  const {admin, topicsCreate} = readPermissions(database, group, person.userId)
  // isTopicOwner expects a thread, so one is built from the group in the path and the stored
  // owner.
  const thread = {communityId: group, ownerId: topic.ownerId}
  return (
    admin === true ||
    (topicsCreate === true && isTopicOwner(database, threadId, thread, person.userId))
  )
}
const isTextValue = valueMatches(value => typeof value === 'string')
const isNonBlankText = valueMatches(value => typeof value === 'string' && value.trim() !== '')
/**
 * Users can only name themselves as the author of the latest update.
 */
const isOwnUserId: Condition = ({person, value}) => value === person?.userId

/**
 * The fields may be joined with "|" to share a rule. The last condition is added to topicEditor
 * and checks the new value.
 */
const topicFields = (fields: string, who: Condition): AccessRule => [
  `communities/$group/communityThreads/$thread/${fields}`,
  member,
  allOf(member, topicEditor, who),
]

/**
 * Users can clear their unread counter but can't set it to another number.
 */
const isZero = valueMatches(value => value === 0)

/**
 * The argument is the part of the path before the user id. It may hold several names or a further
 * level: "community/$group" also matches a group id.
 */
const chatStateRules = (chats: string): AccessRule[] => [
  [`userChatState/${chats}/$user`, self, nobody],
  [
    `userChatState/${chats}/$user/$thread/lastReadTimestamp|notificationSettings`,
    self,
    allOf(self, participant),
  ],
  [`userChatState/${chats}/$user/$thread/unreadCount`, self, allOf(self, participant, isZero)],
]

/**
 * Rules at different depths work together: "nobody" on chatMembers/$thread closes the list for
 * writing, yet a user can still set their own joinTimestamp through the longer rule. A write to
 * that path is checked with the timestamp alone as its value.
 */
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
