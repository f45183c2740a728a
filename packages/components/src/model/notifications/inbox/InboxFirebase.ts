import type {LoggingService} from '@/model/analytics/LoggingService'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {attachListener} from '@/model/data/database/attachListener'
import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {Listeners} from '@/model/data/database/Listeners'
import type {InboxNotification} from './inboxNotification'

export type Inbox = Record<string, InboxNotification>

const fetchLimit = 25

const itemsOf = (userId: string) =>
  FirebaseDatabase()
    .ref(databasePath`/inbox/notifications/${userId}`)
    .orderByChild('lastModifiedAt')

type InboxListener = {
  onChange: (item: {notification: InboxNotification; notificationId: string}) => void
  onRemove: (item: {notificationId: string}) => void
  /** The time of the oldest loaded item; older ones aren't listened to. */
  startTimestamp: number
  userId: string
}

type Caller = {logger: LoggingService}

export class InboxFirebase {
  /** Listens to new, changed and removed items. */
  static AttachInboxNotificationsListener = ({
    onChange,
    onRemove,
    startTimestamp,
    userId,
  }: InboxListener) => {
    const handleChange = (snapshot: {key: string | null; val: () => unknown}) => {
      if (snapshot.key)
        onChange({notification: Object(snapshot.val()), notificationId: snapshot.key})
    }
    attachListener(
      Listeners,
      'INBOX_NOTIFICATIONS',
      userId,
      () => itemsOf(userId).startAt(startTimestamp),
      {
        child_added: handleChange,
        child_changed: handleChange,
        child_removed: ({key}) => onRemove({notificationId: key ?? ''}),
      },
    )
  }

  static FetchInboxNotifications = async (userId: string): Promise<Inbox> =>
    (await itemsOf(userId).limitToLast(fetchLimit).once('value')).val<Inbox>() ?? {}

  static MarkOneRead = ({logger, ...payload}: Caller & {notificationId: string; userId: string}) =>
    FirebaseFunctionsCallable({logger, name: 'inbox-markOneRead', payload})

  /** For callers that know the item's subject, but not its id. */
  static MarkOneReadByType = ({
    logger,
    ...payload
  }: Caller & {associatedId: string; type: string}) =>
    FirebaseFunctionsCallable({logger, name: 'inbox-markOneReadByType', payload})
}
