import type {InboxNotification} from '../../../components/src/model/notifications/inbox/inboxNotification.ts'
import type {NotificationType} from '../../../components/src/model/notifications/NotificationType.ts'
import {findThread} from '../chat/threads.ts'
import type {Database} from '../database/Database.ts'
import {readGroup} from '../records/groups.ts'
import {inLanguage, readsJapanese, type BilingualText} from '../records/readerLanguage.ts'

/** What is left to tell where the news had a name in them. */
const namelessBodies: Partial<Record<NotificationType, BilingualText>> = {
  Chat_NewTopic: ['There is a new topic.', '新しいトピックがあります。'],
  Event_NewEvent: ['New event', '新しいイベント'],
  Event_NewHost: [
    'You are a host of this event now',
    'あなたがこのイベントのホストに追加されました',
  ],
  Prospect_Invited: ['You are invited', '招待されています'],
}

/** Messages are headed by who wrote them, and where. */
function findPlace(database: Database, inboxId: string) {
  const thread = findThread(database, inboxId.replace('thread_', ''))
  return thread?.name || readGroup(database, thread?.communityId ?? '')?.communityName
}

/** The news in other people's inboxes no longer name or show whoever has deleted their account. */
export function hideSender(database: Database, userId: string) {
  const inboxes =
    database.read<Record<string, Record<string, InboxNotification>>>('inbox/notifications') ?? {}
  const changes: Record<string, unknown> = {}
  for (const [readerId, items] of Object.entries(inboxes)) {
    for (const [inboxId, item] of Object.entries(items)) {
      if (item.senderId !== userId) continue
      const path = `inbox/notifications/${readerId}/${inboxId}`
      const isMessage = item.type === 'Chat_NewMessage'
      const title = isMessage ? findPlace(database, inboxId) : item.title
      const body = item.type && namelessBodies[item.type]
      changes[path] = title
        ? {
            ...item,
            ...(body && {body: inLanguage(body, readsJapanese(database, readerId))}),
            imageAlt: item.userId ? title : item.imageAlt,
            senderId: null,
            title,
            userId: null,
          }
        : // Of a private conversation there is nobody left to tell.
          null
    }
  }
  if (Object.keys(changes).length > 0) database.write(changes)
}
