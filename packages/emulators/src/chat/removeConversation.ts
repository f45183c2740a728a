import {listAudienceGroups} from '../content/benefits.ts'
import {newKey} from '../ids.ts'
import {deleteFile} from '../media/storedFiles.ts'
import type {World} from '../World.ts'
import {chatStatePath, isTopic, readMembers} from './threads.ts'
import type {Thread} from './threads.ts'

/** Deletes a topic, or the chat of a benefit or an event, with its messages and files. */
export const removeConversation = (
  world: World,
  {thread, threadId}: {thread: Thread; threadId: string},
) => {
  const {database} = world
  const groupId = thread.communityId ?? ''
  const folders = [
    `communities/${groupId}/threads/${threadId}/`,
    `privateChats/photos/${threadId}/`,
  ]
  for (const file of world.files.values()) {
    if (folders.some(folder => file.name.startsWith(folder))) deleteFile(world, file)
  }
  const members = Object.keys(readMembers(database, threadId, thread))
  // The paths that only this type of conversation has.
  const specificPaths = isTopic(thread)
    ? [
        `communities/${groupId}/communityThreads/${threadId}`,
        `messages/${groupId}/${threadId}`,
        `threadMembers/${groupId}/${threadId}`,
        `threadStateShared/${groupId}/${threadId}`,
        `threadUpdates/${groupId}/${threadId}`,
        ...members.map(id => `threadState/${id}/${groupId}/${threadId}`),
      ]
    : [
        `chatActivity/${threadId}`,
        `chatLeavers/${threadId}`,
        `chatMembers/${threadId}`,
        `chatMessages/${threadId}`,
        `chatPhotos/${threadId}`,
        `chatRoleHolders/${threadId}`,
        `chatUpdates/${threadId}`,
        `deletions/privateChatScoped/${threadId}`,
        `leftChatSettings/${threadId}`,
        ...members.map(id => chatStatePath(threadId, thread, id)),
      ]
  const commonLists = ['chatLinkPreviews', 'polls/byChat', 'reactions', 'threads']
  database.write({
    ...Object.fromEntries(
      [...specificPaths, ...commonLists.map(list => `${list}/${threadId}`)].map(path => [
        path,
        null,
      ]),
    ),
    // Devices that were offline read this list to delete their copies.
    ...Object.fromEntries(
      listAudienceGroups(database, thread).map(id => [
        `deletions/communityScoped/${id}/${newKey()}`,
        {threadId, timestamp: Date.now(), type: 'TOPIC'},
      ]),
    ),
  })
}
