import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {currentUser} from '@/model/data/firebaseClients'
import {storage} from '@/model/store/storage/storage'
import type {AppThunk} from '@/model/store/thunk'
import {UserSettingsFirebase} from './UserSettingsFirebase'
import type {UserSettingsRecord} from './userSettingsRecord'

type NewUser = {email?: string; fullName?: string; userId: string}

/** What new people told of themselves, until their record holds it: the app may be closed first. */
const newUserKey = 'auth/newUser'

const readNewUser = (userId: string): NewUser => {
  try {
    const newUser: NewUser = JSON.parse(storage.getString(newUserKey) ?? '')
    if (newUser.userId === userId) return newUser
  } catch {
    // Nobody is half-way through.
  }
  return {userId}
}

const hasRecord = async (userId: string) => {
  const record = FirebaseDatabase().ref(databasePath`/userSettings/${userId}`)
  const settings = (await record.once('value')).val<UserSettingsRecord>()
  // The verified number is written on its own and may have come first.
  return Boolean(settings?.creationTimestamp || settings?.firstName || settings?.fullName)
}

/** Whoever signs in has a record, even if the first try to create it failed or came too late. */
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
 * The same for someone whose app was closed between signing up and getting a record. The store can't
 * tell: it has seen the record as soon as it was sent, also one that was refused or never arrived.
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
