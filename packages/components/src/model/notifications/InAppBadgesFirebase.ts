import {attachListener} from '../data/database/attachListener'
import {databasePath} from '../data/database/databasePath'
import {FirebaseDatabase} from '../data/database/FirebaseDatabase'
import {Listeners} from '../data/database/Listeners'
import type {AppThunk} from '../store/thunk'
import {InAppBadgesChanged, type InAppBadgeRecord} from '../store/uiActions'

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
