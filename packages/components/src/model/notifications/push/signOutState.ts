import {storage} from '@/model/store/storage/storage'
import {deletePushToken} from '../pushMessaging'

/**
 * The user who signs out, stored until the next sign-in. The app may be closed before the sign-out
 * completes.
 */
const leavingUserKey = 'auth/leavingUser'
const oldTokenKey = 'notifications/oldToken'

export const recordSignOut = (userId: string) => {
  storage.set(leavingUserKey, userId)
  storage.set(oldTokenKey, 'true')
}

export const recordSignIn = () => storage.remove(leavingUserKey)

/** Firebase Auth may still have the user if the app was closed during the sign-out. */
export const isSigningOut = (userId: string) => storage.getString(leavingUserKey) === userId

/** True from the press on "Log Out" until the next sign-in. Pushes are not shown meanwhile. */
export const isSignedOut = () => storage.getString(leavingUserKey) !== undefined

let pendingDeletion: Promise<void> | undefined

const deleteToken = async () => {
  await deletePushToken()
  storage.remove(oldTokenKey)
}

/**
 * After an offline sign-out, the device would still receive the previous user's pushes under its
 * old token. Retried whenever the device may be online, and before the next user gets a token.
 */
export const deleteOldPushToken = async () => {
  if (storage.getString(oldTokenKey) === undefined) return
  pendingDeletion ??= deleteToken().finally(() => {
    pendingDeletion = undefined
  })
  await pendingDeletion
}
