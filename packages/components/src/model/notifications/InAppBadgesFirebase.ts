import {attachListener} from '@/model/data/database/attachListener'
import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {Listeners} from '@/model/data/database/Listeners'
import type {AppThunk} from '@/model/store/thunk'
import {InAppBadgesChanged, type InAppBadgeRecord} from '@/model/store/uiActions'

export const InAppBadgesFirebase = {
  AttachListener:
    (userId: string): AppThunk =>
    dispatch => {
      attachListener(
        Listeners,
        'IN_APP_BADGES',
        userId,
        () => FirebaseDatabase().ref(databasePath`/inAppBadges/${userId}`),
        {value: snapshot => dispatch(InAppBadgesChanged(snapshot.val<InAppBadgeRecord>() ?? {}))},
      )
    },
}
