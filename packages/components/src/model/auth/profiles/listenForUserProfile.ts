import {isEqual} from 'es-toolkit/predicate/isEqual'
import {attachListener} from '@/model/data/database/attachListener'
import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {Listeners} from '@/model/data/database/Listeners'
import type {AppThunk} from '@/model/store/thunk'
import {type AuthRootState, selectActiveUserId} from '../authSelectors'
import type {UserProfileRecord} from './userProfileRecord'
import {UserProfileChanged, UserProfileDeleted} from './userProfilesActions'
import {selectAllUserProfiles, type UserProfilesRootState} from './userProfilesSelectors'

/** Keeps a user's public profile in the store up to date. */
export const listenForUserProfile =
  (userId: string): AppThunk<void, AuthRootState & UserProfilesRootState> =>
  (dispatch, getState) =>
    attachListener(
      Listeners,
      'USER_PROFILES',
      userId,
      () => FirebaseDatabase().ref(databasePath`/userProfiles/${userId}`),
      {
        value: snapshot => {
          const record = snapshot.val<UserProfileRecord>()
          if (!record) {
            // During sign-up, the signed-in user has a profile in the store, but none in the
            // database yet.
            if (userId !== selectActiveUserId(getState())) dispatch(UserProfileDeleted(userId))
            return
          }
          const profile = {...record, id: userId}
          if (isEqual(profile, selectAllUserProfiles(getState())[userId])) return
          dispatch(UserProfileChanged({profile, userId}))
        },
      },
    )
