import {attachListener} from '@/model/data/database/attachListener'
import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {Listeners} from '@/model/data/database/Listeners'
import {FirebaseServerTimestamp} from '@/model/data/database/serverValues'
import type {AppThunk} from '@/model/store/thunk'
import type {InAppNotificationRecord} from './inAppNotificationRecord'
import {Notifications_InApp_Updated} from './notificationsSlice'

/** The in-app banners that the back end sends to a user. */
export class NotificationsFirebase {
  /** Listens to the whole list: it is short, and the user may close a banner on another device. */
  static AttachInAppNotificationsListener =
    (userId: string): AppThunk =>
    dispatch =>
      attachListener(
        Listeners,
        'Notifications_InApp',
        userId,
        () => FirebaseDatabase().ref(databasePath`/notifications/inApp/${userId}`),
        {
          value: snapshot =>
            dispatch(
              Notifications_InApp_Updated(
                snapshot.val<Record<string, InAppNotificationRecord>>() ?? {},
              ),
            ),
        },
      )

  static UpdateLastInteraction = async ({
    notificationId,
    userId,
  }: {
    notificationId: string
    userId: string
  }) => {
    if (!notificationId || !userId) return
    await FirebaseDatabase()
      .ref(databasePath`/notifications/inApp/${userId}/${notificationId}/timestampLastInteraction`)
      .set(FirebaseServerTimestamp())
  }
}
