import {mergeIntoRecord} from '../../threeWayMerge.ts'
import {replaceWithTombstone} from '../../chat/deleteMessage.ts'
import {
  historyStart,
  isPartnerDeleted,
  isTopicOwner,
  mayAnnounce,
  mayDelete,
  mayEditChat,
  mayReadThread,
  mayWrite,
  isLeaderOfThread,
} from '../../chat/chatRights.ts'
import {storeLinkPreview} from '../../chat/linkPreviews.ts'
import {joinTopic, openChat, openDirectChat, openTopic} from '../../chat/openChat.ts'
import {
  addToChat,
  buildThreadUpdate,
  findPartner,
  leaverPath,
  removeFromChat,
  copyThreadToMembers,
} from '../../chat/participants.ts'
import {makePermanentParticipants, updateRoleHolders} from '../../chat/roleHolders.ts'
import {removeConversation} from '../../chat/removeConversation.ts'
import {isValidMessage, withValidSizes} from '../../chat/validMessage.ts'
import {notifyOfMessage, storeMessage, storePreviews} from '../../chat/storeMessage.ts'
import {
  chatStatePath,
  findThread,
  isOpen,
  isTopic,
  messagePath,
  readMembers,
} from '../../chat/threads.ts'
import type {Message, Thread} from '../../chat/threads.ts'
import {isRecord} from '../../checks.ts'
import type {Database} from '../../database/Database.ts'
import {permissionDenied, FunctionError} from '../../FunctionError.ts'
import {newKey} from '../../ids.ts'
import {notifyAddedParticipants, notifyOfTopic} from '../../notifications/notifyOfMembers.ts'
import {hasBlockBetween} from '../../records/blocks.ts'
import {findMember, isLeader, readRoleMemberIds, readShownRoles} from '../../records/membership.ts'
import {readSettings} from '../../records/people.ts'
import {canMessage} from '../../records/contactRights.ts'
import type {Person} from '../../signIn/Accounts.ts'
import {enforceLimit, readId, readIds, readText, requirePerson} from '../callable.ts'
import type {Call, Callables, Payload} from '../callable.ts'
import {requireMember, requirePermission} from '../groups/requireGroup.ts'
import {requireRoles} from '../groups/requireRoles.ts'
import {createOnceOrAmend} from '../idempotency.ts'
import {enforceMessageLimits} from './enforceMessageLimits.ts'
import {requireThread} from './requireThread.ts'
import type {CallerThreadAccess} from './requireThread.ts'

/** If the other user has left a direct chat, a new message adds them again. */
function restorePartner({database, person, threadId}: CallerThreadAccess) {
  const partnerId = findPartner(database, threadId, person.userId)
  if (!partnerId || database.read(`userSettings/${partnerId}`) === null) return
  // Backdated, so that the following message counts as unread.
  openDirectChat(database, person.userId, partnerId, {createdAt: Date.now() - 1})
}

/** Returns null for a repeated call after a lost response. */
function checkMessage(payload: Payload, call: Call) {
  const access = requireThread(payload, call)
  const {database, person, thread, threadId} = access
  const messageId = readId(payload, 'messageId')
  const message: Message = isRecord(payload.message) ? payload.message : {}
  if (message.ownerId !== person.userId)
    throw permissionDenied('The message’s owner is another user')
  if (isPartnerDeleted(access)) {
    const reason = {reason: 'account-deleted'}
    throw new FunctionError('permission-denied', 'The other user has deleted their account', reason)
  }
  if (!mayWrite(access)) throw permissionDenied('Only for participants')
  if (message.flags?.announce && !mayAnnounce(access))
    throw permissionDenied('Only leaders, hosts and moderators can send announcements')
  if (!isValidMessage(message))
    throw new FunctionError('invalid-argument', 'The message is invalid')
  if (!readText(message, 'content').trim() && Object.keys(message.media ?? {}).length === 0) {
    throw new FunctionError('invalid-argument', 'The message is empty')
  }
  const existing = database.read<Message>(`${messagePath(threadId, thread)}/${messageId}`)
  if (existing && existing.ownerId !== person.userId) throw permissionDenied('The id is taken')
  if (existing) return null
  const isTaken = (photoId: string) => database.read(`chatPhotos/${threadId}/${photoId}`) !== null
  if (Object.keys(message.media ?? {}).some(isTaken))
    throw permissionDenied('The id of a photo is taken')
  const {source: _source, ...valid} = withValidSizes(message)
  return {...access, message: valid, messageId}
}

function postMessage(
  {world}: Call,
  access: NonNullable<ReturnType<typeof checkMessage>>,
  previews?: Awaited<ReturnType<typeof storePreviews>>,
) {
  const {message, messageId, thread, threadId} = access
  if (thread.chatType === 'chatDirect') restorePartner(access)
  storeMessage(world.database, threadId, thread, messageId, message, {previews})
  storeLinkPreview(world, threadId, messageId, message)
  notifyOfMessage(world, threadId, messageId, message)
  return null
}

async function sendMessage(payload: Payload, call: Call) {
  const checked = checkMessage(payload, call)
  if (!checked) return null
  const {database, message, thread, threadId} = checked
  enforceMessageLimits(call, checked, message.flags?.announce === true)
  // Mentions notify users who aren't participants, so these count towards the limit.
  const members = readMembers(database, threadId, thread)
  enforceAddedPeopleLimit(
    call,
    Object.keys(message.mentions ?? {}).filter(id => !members[id]),
  )
  if (Object.keys(message.media ?? {}).length === 0) return postMessage(call, checked)
  const stills = isRecord(payload.mediaThumbnails) ? payload.mediaThumbnails : {}
  const previews = await storePreviews(call.world, message, stills)
  // Creating the copies takes time, in which the sender may have lost access.
  const recheck = checkMessage(payload, call)
  return recheck && call.world.journal.runTransaction(() => postMessage(call, recheck, previews))
}

const firstMessageId = (threadId: string) => `opening-${threadId}`

/** Posts the first message of a conversation. If it is empty, only notifies the participants. */
function sendFirstMessage(call: Call, threadId: string, ownerId: string, content: string) {
  const {database} = call.world
  const thread = findThread(database, threadId)
  if (!thread) return
  if (!content.trim()) {
    const userIds = Object.keys(readMembers(database, threadId, thread))
    notifyAddedParticipants(call.world, threadId, thread, {byUserId: ownerId, userIds})
    return
  }
  const message = {content: content.trim(), ownerId}
  const messageId = firstMessageId(threadId)
  storeMessage(database, threadId, thread, messageId, message)
  notifyOfMessage(call.world, threadId, messageId, message)
}

/** Updates the first message without notifying participants again. */
function updateFirstMessage(call: Call, threadId: string, ownerId: string, content: string) {
  const {database} = call.world
  const thread = findThread(database, threadId)
  if (!thread) return
  const messageId = firstMessageId(threadId)
  const path = `${messagePath(threadId, thread)}/${messageId}`
  const existing = database.read<Message>(path)
  if (!content.trim()) replaceWithTombstone(call.world, {messageId, thread, threadId})
  else if (!existing || existing.deleted) sendFirstMessage(call, threadId, ownerId, content)
  else database.write({[`${path}/content`]: content.trim()})
}

const requireName = (payload: Payload) => {
  const name = readText(payload, 'title').trim()
  if (!name) throw new FunctionError('invalid-argument', 'A conversation needs a name')
  return name
}

const requireGroupMembers = ({world: {database}}: Call, groupId: string, userIds: string[]) => {
  if (userIds.some(userId => !findMember(database, groupId, userId))) {
    throw permissionDenied('Only members of the group can take part')
  }
}

/** Omits users if either side has blocked the other. */
const withoutBlocked = ({database, person}: {database: Database; person: Person}, ids: string[]) =>
  ids.filter(id => !hasBlockBetween(database, person.userId, id))

const requireCanMessage = (
  {world: {database}}: Call,
  userId: string,
  others: readonly string[],
) => {
  if (!others.every(id => canMessage(database, userId, id))) {
    throw permissionDenied('One of the users can’t be messaged')
  }
}

/** Adding a secret role would reveal its holders, so only leaders can do it. */
const requireVisibleRoles = (
  {person, world: {database}}: Call,
  groupId: string,
  roleIds: string[],
) => {
  requireRoles(readShownRoles(database, groupId, person), roleIds)
}

/** Members of groups that the caller leads don't count: leaders can reach them anyway. */
function enforceAddedPeopleLimit(call: Call, userIds: readonly string[]) {
  if (userIds.length === 0) return
  const {database} = call.world
  const {userId: ownId} = requirePerson(call)
  const led = Object.keys(readSettings(database, ownId).communities ?? {}).filter(groupId =>
    isLeader(database, groupId, call.person),
  )
  const others = userIds.filter(id => !led.some(groupId => findMember(database, groupId, id)))
  enforceLimit(call, 'peopleInChats', {amount: others.length})
}

const withRoleMembers = (
  {world: {database}}: Call,
  groupId: string,
  {roleIds, userIds}: {roleIds: readonly string[]; userIds: readonly string[]},
) => [...new Set([...userIds, ...roleIds.flatMap(id => readRoleMemberIds(database, groupId, id))])]

/** Describes a conversation to users who may not have joined it yet. */
function describeTopic({database, person, thread, threadId}: CallerThreadAccess) {
  const members = readMembers(database, threadId, thread)
  return {
    creationTimestamp:
      thread.createdAt ??
      database.read(
        `communities/${thread.communityId}/communityThreads/${threadId}/creationTimestamp`,
      ),
    heroImageUrl: thread.imageUrl,
    joined: person.userId in members,
    lastMessageAt: database.read(
      isTopic(thread)
        ? `threadStateShared/${thread.communityId}/${threadId}/lastUserMessageTimestamp`
        : `chatActivity/${threadId}`,
    ),
    memberCount: Object.keys(members).length,
    name: thread.name,
    notes: thread.description,
    threadId,
    threadSubType:
      thread.chatSubType ??
      database.read(`communities/${thread.communityId}/communityThreads/${threadId}/threadSubType`),
  }
}

function updateChat(payload: Payload, call: Call) {
  const access = requireThread(payload, call)
  const {database, person, thread, threadId} = access
  if (!mayEditChat(access)) throw permissionDenied('Only for moderators of the chat')
  const groupId = thread.communityId ?? ''
  const addedRoleIds = readIds(payload, 'addedRoleIds')
  const previousMembers = {...readMembers(database, threadId, thread)}
  const readAdded = (field: string) =>
    readIds(payload, field).filter(
      id => !groupId || previousMembers[id] || !hasBlockBetween(database, person.userId, id),
    )
  const added = readAdded('addedUserIds')
  // A chosen moderator may have been removed from the chat in the meantime.
  const chosenIds = readAdded('addedModeratorIds')
  const {userIds: people} = mergeIntoRecord({userIds: chosenIds}, call.baseValues, {
    userIds: Object.keys(previousMembers),
  })
  const moderatorIds = chosenIds.filter(id => people.includes(id))
  const newcomers = [...added, ...moderatorIds].filter(userId => !previousMembers[userId])
  if (groupId) requireGroupMembers(call, groupId, newcomers)
  else requireCanMessage(call, person.userId, newcomers)
  requireVisibleRoles(call, groupId, addedRoleIds)
  // Chats without a name show their participants instead, but topics need one.
  if (groupId && payload.chatName !== undefined) requireName({title: payload.chatName})
  const participantIds = withRoleMembers(call, groupId, {roleIds: addedRoleIds, userIds: newcomers})
  enforceAddedPeopleLimit(
    call,
    participantIds.filter(userId => !previousMembers[userId]),
  )

  const texts = [
    ['chatDescription', 'description', 'notes_updated'],
    ['chatImageUrl', 'imageUrl', 'hero_image_updated'],
    ['chatName', 'name', 'title_updated'],
  ] as const
  const next: Thread = {...thread}
  const changes: Record<string, unknown> = {}
  const givenTexts = Object.fromEntries(
    texts.flatMap(([field]) => (field in payload ? [[field, payload[field]]] : [])),
  )
  // The name that the caller sees: a chat without one shows its participants.
  const displayedTexts = database.read<object>(chatStatePath(threadId, thread, person.userId))
  const written = mergeIntoRecord(givenTexts, call.baseValues, {
    chatDescription: thread.description,
    chatImageUrl: thread.imageUrl,
    chatName: thread.name,
    ...displayedTexts,
  })
  for (const [field, own, updateType] of texts) {
    const text = written[field]
    if (typeof text !== 'string' || text === (thread[own] ?? '')) continue
    // Stores an empty string instead of removing the text, because devices keep their old value if the
    // field is missing.
    next[own] = text
    const update = {updateTriggerUserId: person.userId, updateType}
    Object.assign(changes, buildThreadUpdate(threadId, thread, update))
  }
  for (const roleId of addedRoleIds) changes[`chatMembers/${threadId}/roleIds/${roleId}`] = true
  for (const roleId of readIds(payload, 'removedRoleIds')) {
    changes[`chatMembers/${threadId}/roleIds/${roleId}`] = null
  }
  database.write({...changes, [`threads/${threadId}`]: next})
  const byUserId = person.userId
  addToChat(database, threadId, next, added, {byUserId})
  addToChat(database, threadId, next, moderatorIds, {byUserId, type: 'moderator'})
  const members = readMembers(database, threadId, next)
  const setTypes = (ids: string[], type: string) =>
    ids
      .filter(userId => members[userId])
      .map(userId => [`chatMembers/${threadId}/members/${userId}/type`, type])
  database.write(
    Object.fromEntries([
      ...setTypes(readIds(payload, 'removedModeratorIds'), 'member'),
      ...setTypes(moderatorIds, 'moderator'),
    ]),
  )
  makePermanentParticipants(database, threadId, moderatorIds)
  for (const userId of readIds(payload, 'removedUserIds')) {
    removeFromChat(database, threadId, next, userId, byUserId)
  }
  updateRoleHolders(database, threadId, next, {byUserId})
  copyThreadToMembers(database, threadId, next)
  const userIds = Object.keys(readMembers(database, threadId, next)).filter(
    id => !previousMembers[id],
  )
  notifyAddedParticipants(call.world, threadId, next, {byUserId, userIds})
  return null
}

const without = (ids: readonly string[], others: readonly string[]) =>
  ids.filter(id => !others.includes(id))

type NewTopic = {
  groupId: string
  name: string
  ownerId: string
  roleIds?: readonly string[]
  userIds: readonly string[]
}

/** Applies the edited form of a retry to the topic that the first attempt created. */
function updateTopicFromRetry(
  payload: Payload,
  call: Call,
  {previous, threadId, topic}: {previous: Payload; threadId: string; topic: NewTopic},
) {
  const {database} = call.world
  const {groupId, name, ownerId, roleIds = [], userIds} = topic
  const [previousIds, previousRoleIds] = [
    readIds(previous, 'userIds'),
    readIds(previous, 'roleIds'),
  ]
  const addedUserIds = without(userIds, previousIds)
  const remainingIds = [ownerId, ...withRoleMembers(call, groupId, {roleIds, userIds})]
  const removedUserIds = without(previousIds, remainingIds)
  const isRenamed = readText(previous, 'title').trim() !== name
  if (payload.chatSubType === 'private') {
    makePermanentParticipants(database, threadId, addedUserIds)
    const changes = {
      addedRoleIds: without(roleIds, previousRoleIds),
      addedUserIds,
      removedRoleIds: without(previousRoleIds, roleIds),
      removedUserIds,
      ...(isRenamed && {chatName: name}),
    }
    updateChat({...changes, threadId}, call)
  } else {
    enforceAddedPeopleLimit(call, addedUserIds)
    const path = `communities/${groupId}/communityThreads/${threadId}`
    const rename = {
      [`${path}/lastUpdateTimestamp`]: Date.now(),
      [`${path}/lastUpdateUserId`]: ownerId,
      [`${path}/name`]: name,
    }
    const removedStates = removedUserIds.map(id => [
      `threadState/${id}/${groupId}/${threadId}`,
      null,
    ])
    database.write({...(isRenamed && rename), ...Object.fromEntries(removedStates)})
    joinTopic(database, groupId, threadId, addedUserIds)
  }
  const content = readText(payload, 'message')
  if (content !== readText(previous, 'message'))
    updateFirstMessage(call, threadId, ownerId, content)
}

/**
 * Creates one topic per form, even if the form is edited and sent again after a lost response. A retry
 * can't switch between public and private: messages meant for a private topic never reach a public one.
 * The response contains the actual type.
 */
function createTopicOnce(payload: Payload, call: Call, topic: NewTopic, open: () => string) {
  const isPrivate = payload.chatSubType === 'private'
  const threadType = isPrivate ? 'chatCommunity' : 'communityThread'
  return createOnceOrAmend(
    payload,
    {...call, name: `topics/${topic.groupId}`},
    {
      amend: ({threadId, threadType: knownType}, previous) => {
        const isThere = findThread(call.world.database, threadId) !== null
        if (isThere && knownType === threadType) {
          updateTopicFromRetry(payload, call, {previous, threadId, topic})
        }
      },
      run: () => ({threadId: open(), threadType}),
    },
  )
}

export const chatFunctions = {
  'chat-createCommunityChat': (payload, call) => {
    const {groupId, person} = requirePermission(payload, call, 'topicsCreate')
    const roleIds = readIds(payload, 'roleIds')
    const userIds = withoutBlocked({...call.world, person}, readIds(payload, 'userIds'))
    const name = requireName(payload)
    requireGroupMembers(call, groupId, userIds)
    requireVisibleRoles(call, groupId, roleIds)
    const thread: Thread = {
      chatSubType: 'private',
      chatType: 'chatCommunity',
      communityId: groupId,
      name,
      ownerId: person.userId,
    }
    const topic = {groupId, name, ownerId: person.userId, roleIds, userIds}
    return createTopicOnce({...payload, chatSubType: 'private'}, call, topic, () => {
      enforceLimit(call, 'newChats')
      enforceAddedPeopleLimit(call, withRoleMembers(call, groupId, {roleIds, userIds}))
      const moderatorIds = [person.userId]
      const threadId = openChat(call.world.database, thread, {moderatorIds, roleIds, userIds})
      sendFirstMessage(call, threadId, person.userId, readText(payload, 'message'))
      return threadId
    })
  },

  'chat-createNewChat': (payload, call) => {
    const {userId} = requirePerson(call)
    const {database} = call.world
    const others = [...new Set(readIds(payload, 'userIds'))].filter(id => id !== userId)
    const hasAccount = (id: string) => database.read(`userSettings/${id}`) !== null
    if (others.length === 0 || !others.every(hasAccount)) {
      throw new FunctionError('invalid-argument', 'A chat needs at least one other user')
    }
    requireCanMessage(call, userId, others)
    const [otherId = ''] = others
    if (others.length === 1) {
      const existingChatId = database.read<string>(`chatLookup/${otherId}/${userId}`)
      if (!existingChatId) enforceAddedPeopleLimit(call, others)
      return {threadId: openDirectChat(database, userId, otherId), threadType: 'chatDirect'}
    }
    const thread: Thread = {chatType: 'chatGroup', ownerId: userId}
    return createOnceOrAmend(payload, call, {
      amend: ({threadId}, previous) => {
        if (!findThread(database, threadId)) return
        const previousIds = readIds(previous, 'userIds')
        const addedUserIds = without(others, previousIds)
        const removedUserIds = without(previousIds, [userId, ...others])
        updateChat({addedUserIds, removedUserIds, threadId}, call)
      },
      run: () => {
        enforceLimit(call, 'newChats')
        enforceAddedPeopleLimit(call, others)
        return {
          threadId: openChat(database, thread, {userIds: [userId, ...others]}),
          threadType: 'chatGroup',
        }
      },
    })
  },

  'chat-sendNewMessage': sendMessage,

  'chat-updateChat': updateChat,

  'threads-createTopic': (payload, call) => {
    const {groupId, person} = requirePermission(payload, call, 'topicsCreate')
    const userIds = withoutBlocked({...call.world, person}, readIds(payload, 'userIds'))
    const name = requireName(payload)
    requireGroupMembers(call, groupId, userIds)
    const {userId: ownerId} = person
    const topic = {groupId, name, ownerId, userIds}
    return createTopicOnce({...payload, chatSubType: ''}, call, topic, () => {
      enforceLimit(call, 'newChats')
      enforceAddedPeopleLimit(call, userIds)
      const threadId = openTopic(call.world.database, groupId, {name, ownerId, userIds})
      sendFirstMessage(call, threadId, ownerId, readText(payload, 'message'))
      notifyOfTopic(call.world, groupId, {name, ownerId, threadId, userIds})
      return threadId
    })
  },

  'threads-fetchThreadInfo': (payload, call) => {
    const person = requirePerson(call)
    const threadId = readId(payload, 'threadId')
    const {database} = call.world
    const thread = findThread(database, threadId)
    const hasPermission = thread !== null && mayReadThread({database, person, thread, threadId})
    // An id alone doesn't reveal what kind of conversation it is.
    const isSecret = thread !== null && !hasPermission && !isOpen(thread)
    return {hasPermission, threadType: isSecret ? '' : (thread?.chatType ?? '')}
  },

  'threads-fetchTopicsForCommunity': (payload, call) => {
    const {groupId, person} = requireMember(payload, call)
    const types = readIds(payload, 'types')
    return Object.entries(call.world.database.read<Record<string, Thread>>('threads') ?? {})
      .filter(
        ([, {chatType, communityId}]) =>
          communityId === groupId && (types.length === 0 || types.includes(chatType)),
      )
      .flatMap(([threadId, thread]) => {
        const access = {database: call.world.database, person, thread, threadId}
        return mayReadThread(access) ? describeTopic(access) : []
      })
  },

  'threads-sendNewMessage': sendMessage,
} satisfies Callables

export const chatFetchTypes = {
  chatLinkPreviews: (payload, call) => {
    const access = requireThread(payload, call, 'chatId')
    const previews = access.database.read<Record<string, {createdAt: number}>>(
      `chatLinkPreviews/${access.threadId}`,
    )
    const start = historyStart(access)
    return Object.fromEntries(
      Object.entries(previews ?? {}).filter(([, {createdAt}]) => createdAt >= start),
    )
  },
} satisfies Callables

/** A repeated call after a lost response: the user has left the chat, and can't read it any more. */
const hasLeftChat = (payload: Payload, call: Call) => {
  const {userId} = requirePerson(call)
  const threadId = readId(payload, 'threadId')
  const {database} = call.world
  const thread = findThread(database, threadId)
  return !thread || !(userId in readMembers(database, threadId, thread))
}

export const chatRemoveTypes = {
  chatMember: (payload, call) => {
    if (payload.userId === call.person?.userId && hasLeftChat(payload, call)) return null
    const access = requireThread(payload, call)
    const {database, person, thread, threadId} = access
    const userId = readId(payload, 'userId')
    if (userId !== person.userId && !mayEditChat(access))
      throw permissionDenied('Only for moderators of the chat')
    removeFromChat(database, threadId, thread, userId, person.userId)
    if (isOpen(thread)) database.write({[leaverPath(threadId, userId)]: true})
    return null
  },

  message: (payload, call) => {
    const access = requireThread(payload, call)
    const {database, thread, threadId} = access
    const messageId = readId(payload, 'messageId')
    const path = `${messagePath(threadId, thread)}/${messageId}`
    const message = database.read<Message>(path)
    if (!message || !isTopic(thread))
      throw new FunctionError('not-found', 'There is no such message')
    if (!mayDelete(access, message.ownerId))
      throw permissionDenied('Only for the message’s author and leaders')
    const deletion = {messageId, threadId, timestamp: Date.now(), type: 'MESSAGE'}
    replaceWithTombstone(
      call.world,
      {messageId, thread, threadId},
      {[`deletions/communityScoped/${thread.communityId}/${newKey()}`]: deletion},
    )
    return null
  },

  topic: (payload, call) => {
    requirePerson(call)
    if (!findThread(call.world.database, readId(payload, 'threadId'))) return null
    const access = requireThread(payload, call)
    const {database, person, thread, threadId} = access
    const mayRemove =
      thread.chatType === 'communityThread'
        ? isLeaderOfThread(access) || isTopicOwner(database, threadId, thread, person.userId)
        : thread.chatType === 'chatCommunity' && mayEditChat(access)
    if (!mayRemove) throw permissionDenied('Only for the topic’s owner and moderators')
    removeConversation(call.world, access)
    return null
  },
} satisfies Callables
