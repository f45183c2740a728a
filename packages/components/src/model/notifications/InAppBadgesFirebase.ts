import {attachListener} from '../data/attachListener'
import {databasePath} from '../data/databasePath'
import {FirebaseDatabase} from '../data/FirebaseDatabase'
import {Listeners} from '../data/Listeners'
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
