import type {InboxNotification} from '../../../components/src/model/notifications/inbox/inboxNotification.ts'
import type {NotificationType} from '../../../components/src/model/notifications/NotificationType.ts'
import {findThread} from '../chat/threads.ts'
import type {Database} from '../database/Database.ts'
import {readGroup} from '../records/groups.ts'
import {inLanguage, readsJapanese, type BilingualText} from '../records/readerLanguage.ts'

/** Replacements for texts that contain the sender's name. */
const bodiesWithoutName: Partial<Record<NotificationType, BilingualText>> = {
  Chat_NewTopic: ['There is a new topic.', '新しいトピックがあります。'],
  Event_NewEvent: ['New event', '新しいイベント'],
  Event_NewHost: [
    'You are a host of this event now',
    'あなたがこのイベントのホストに追加されました',
  ],
  Prospect_Invited: ['You are invited', '招待されています'],
}

/** The title of a message's inbox item names its sender. Returns the chat's or the group's name instead. */
function findChatName(database: Database, inboxId: string) {
  const thread = findThread(database, inboxId.replace('thread_', ''))
  return thread?.name || readGroup(database, thread?.communityId ?? '')?.communityName
}

/** Removes the name and picture of a user who deletes their account from other people's inboxes. */
export function hideSender(database: Database, userId: string) {
  const inboxes =
    database.read<Record<string, Record<string, InboxNotification>>>('inbox/notifications') ?? {}
  const changes: Record<string, unknown> = {}
  for (const [readerId, items] of Object.entries(inboxes)) {
    for (const [inboxId, item] of Object.entries(items)) {
      if (item.senderId !== userId) continue
      const path = `inbox/notifications/${readerId}/${inboxId}`
      const isMessage = item.type === 'Chat_NewMessage'
      const title = isMessage ? findChatName(database, inboxId) : item.title
      const body = item.type && bodiesWithoutName[item.type]
      changes[path] = title
        ? {
            ...item,
            ...(body && {body: inLanguage(body, readsJapanese(database, readerId))}),
            imageAlt: item.userId ? title : item.imageAlt,
            senderId: null,
            title,
            userId: null,
          }
        : // Private chats have no other title: the item is deleted.
          null
    }
  }
  if (Object.keys(changes).length > 0) database.write(changes)
}
