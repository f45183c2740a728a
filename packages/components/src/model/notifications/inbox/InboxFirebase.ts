import type {LoggingService} from '@/model/analytics/LoggingService'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {attachListener} from '@/model/data/database/attachListener'
import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {Listeners} from '@/model/data/database/Listeners'
import type {InboxNotification} from './inboxNotification'

export type Inbox = Record<string, InboxNotification>

const fetchedItems = 25

const itemsOf = (userId: string) =>
  FirebaseDatabase()
    .ref(databasePath`/inbox/notifications/${userId}`)
    .orderByChild('lastModifiedAt')

type InboxListener = {
  onChange: (item: {notification: InboxNotification; notificationId: string}) => void
  onRemove: (item: {notificationId: string}) => void
  /** The oldest time that is held: what is older stays unread. */
  startTimestamp: number
  userId: string
}

type Caller = {logger: LoggingService}

export class InboxFirebase {
  /** One query hears of new, changed and removed items. */
  static AttachInboxNotificationsListener = ({
    onChange,
    onRemove,
    startTimestamp,
    userId,
  }: InboxListener) => {
    const tell = (snapshot: {key: string | null; val: () => unknown}) => {
      if (snapshot.key)
        onChange({notification: Object(snapshot.val()), notificationId: snapshot.key})
    }
    attachListener(
      Listeners,
      'INBOX_NOTIFICATIONS',
      userId,
      () => itemsOf(userId).startAt(startTimestamp),
      {
        child_added: tell,
        child_changed: tell,
        child_removed: ({key}) => onRemove({notificationId: key ?? ''}),
      },
    )
  }

  static FetchInboxNotifications = async (userId: string): Promise<Inbox> =>
    (await itemsOf(userId).limitToLast(fetchedItems).once('value')).val<Inbox>() ?? {}

  static MarkOneRead = ({logger, ...payload}: Caller & {notificationId: string; userId: string}) =>
    FirebaseFunctionsCallable({logger, name: 'inbox-markOneRead', payload})

  /** For callers that know what an item is about rather than its id. */
  static MarkOneReadByType = ({
    logger,
    ...payload
  }: Caller & {associatedId: string; type: string}) =>
    FirebaseFunctionsCallable({logger, name: 'inbox-markOneReadByType', payload})
}
