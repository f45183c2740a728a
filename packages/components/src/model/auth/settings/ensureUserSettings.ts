import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {currentUser} from '@/model/data/firebaseClients'
import {storage} from '@/model/store/storage/storage'
import type {AppThunk} from '@/model/store/thunk'
import {UserSettingsFirebase} from './UserSettingsFirebase'
import type {UserSettingsRecord} from './userSettingsRecord'

type NewUser = {email?: string; fullName?: string; userId: string}

/**
 * Stores what a new user has entered until their settings record is saved, in case the app is
 * closed before.
 */
const newUserKey = 'auth/newUser'

const readNewUser = (userId: string): NewUser => {
  try {
    const newUser: NewUser = JSON.parse(storage.getString(newUserKey) ?? '')
    if (newUser.userId === userId) return newUser
  } catch {
    // No sign-up is in progress.
  }
  return {userId}
}

const hasRecord = async (userId: string) => {
  const record = FirebaseDatabase().ref(databasePath`/userSettings/${userId}`)
  const settings = (await record.once('value')).val<UserSettingsRecord>()
  // The phone number alone doesn't count: it is written separately, and may be saved first.
  return Boolean(settings?.creationTimestamp || settings?.firstName || settings?.fullName)
}

/** Creates the user's settings record at sign-in if it doesn't exist. */
export const ensureUserSettings =
  ({isNewUser, ...newUser}: NewUser & {isNewUser: boolean}): AppThunk<Promise<void>> =>
  async dispatch => {
    const {email, fullName, userId} = newUser
    if (!isNewUser && (await hasRecord(userId))) return
    storage.set(newUserKey, JSON.stringify(newUser))
    await dispatch(
      UserSettingsFirebase.CreateUserSettings(userId, {
        email: email || undefined,
        fullName: fullName || undefined,
      }),
    )
    storage.remove(newUserKey)
  }

/**
 * Creates the settings record if the app was closed between sign-up and saving it. Asks the
 * database, because the store contains the record as soon as it is sent, even if the write fails.
 */
export const completeUserSettings =
  (userId: string): AppThunk<Promise<void>> =>
  async dispatch => {
    if (await hasRecord(userId)) return
    const user = currentUser()
    if (user?.uid !== userId) return
    const {email, fullName} = readNewUser(userId)
    await dispatch(
      ensureUserSettings({
        email: email || user.email || '',
        fullName: fullName || user.displayName || '',
        isNewUser: true,
        userId,
      }),
    )
    const {phoneNumber} = user
    if (!phoneNumber) return
    await FirebaseFunctionsCallable({
      name: 'api-update',
      payload: {phoneNumber, type: 'userSettings'},
    })
  }
