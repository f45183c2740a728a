import {storage} from '@/model/store/storage/storage'
import {deletePushToken} from '../pushMessaging'

/** Who is being signed out, or was last. The app may be closed before that has ended. */
const leavingUserKey = 'auth/leavingUser'
const oldTokenKey = 'notifications/oldToken'

export const noteLeaving = (userId: string) => {
  storage.set(leavingUserKey, userId)
  storage.set(oldTokenKey, 'true')
}

export const noteArrival = () => storage.remove(leavingUserKey)

/** Somebody who asked to be signed out, and closed the app at once, is still in the client. */
export const isLeaving = (userId: string) => storage.getString(leavingUserKey) === userId

/** From the press on "Log Out" on, until somebody signs in, messages are shown to nobody. */
export const isNobodyThere = () => storage.getString(leavingUserKey) !== undefined

let running: Promise<void> | undefined

const giveUp = async () => {
  await deletePushToken()
  storage.remove(oldTokenKey)
}

/**
 * Under its token a phone goes on getting the messages of whoever left it without a connection. Asked
 * again whenever there may be one, and before the next person gets a token.
 */
export const deleteOldPushToken = async () => {
  if (storage.getString(oldTokenKey) === undefined) return
  running ??= giveUp().finally(() => {
    running = undefined
  })
  await running
}
