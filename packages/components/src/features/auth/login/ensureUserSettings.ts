import {databasePath} from '../../data/databasePath'
import {FirebaseDatabase} from '../../data/FirebaseDatabase'
import type {AppThunk} from '../../store/thunk'
import {UserSettingsFirebase} from '../UserSettingsFirebase'
import type {UserSettingsRecord} from '../userSettingsRecord'

type SignedInUser = {email?: string; fullName?: string; isNewUser: boolean; userId: string}

const hasRecord = async (userId: string) => {
  const record = FirebaseDatabase().ref(databasePath`/userSettings/${userId}`)
  const settings = (await record.once('value')).val<UserSettingsRecord>()
  // The verified number is written on its own and may have come first.
  return Boolean(settings?.creationTimestamp || settings?.firstName || settings?.fullName)
}

/** Whoever signs in has a record, even if the first try to create it failed or came too late. */
export const ensureUserSettings =
  ({email, fullName, isNewUser, userId}: SignedInUser): AppThunk<Promise<void>> =>
  async dispatch => {
    if (!isNewUser && (await hasRecord(userId))) return
    await dispatch(
      UserSettingsFirebase.CreateUserSettings(userId, {
        email: email || undefined,
        fullName: fullName || undefined,
      }),
    )
  }
