import {LaunchArgumentOverrides} from '@/config/LaunchArgumentOverrides'
import type {LoggingService} from '@/model/analytics/LoggingService'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {getErrorCode} from '@/model/data/getErrorCode'
import {CleanUpAllSharedListeners, createSessionCheck} from '@/model/data/database/Listeners'
import {FirebaseAuth} from '@/model/data/FirebaseAuth'
import {
  currentUser,
  EmailAuthProvider,
  reauthenticateWithCredential,
  reload,
  signInWithEmailAndPassword,
  signOut as signClientOut,
  updatePassword,
  type User,
  untilAuthStateReady,
} from '@/model/data/firebaseClients'
import {Device} from '@/model/device/device'
import {showSystemAlert} from '@/model/device/showSystemAlert'
import {NotificationsService} from '@/model/notifications/NotificationsService'
import {
  deleteOldPushToken,
  isSignedOut,
  recordSignIn,
  recordSignOut,
} from '@/model/notifications/push/signOutState'
import {
  FirebaseUpdateFcmToken,
  deleteUserDevice,
  updateUserDevice,
} from '@/model/notifications/userDevice'
import type {AppThunk} from '@/model/store/thunk'
import {t} from '@/translations/translate'
import {UpdateAuthProvider} from './authActions'
import {AuthFirebase} from './AuthFirebase'
import {
  type AuthRootState,
  selectActiveUserId,
  selectAuthPhoneNumber,
  selectAuthProvider,
} from './authSelectors'
import {completeUserSettings} from './settings/ensureUserSettings'
import {UserSettingsFirebase} from './settings/UserSettingsFirebase'
import {signOutOfGoogle} from './social/googleSignIn'
import type {UserDevicesRootState} from './userDevicesSelectors'

type LoginRootState = AuthRootState & UserDevicesRootState

const deviceRegistrationDelay = 5000
const deviceRemovalTimeout = 1000

/**
 * Asks the back end to remove this device, so that it gets no more notifications for the user. Must
 * run before the sign-out. Waits at most `deviceRemovalTimeout`, for example when offline.
 */
const removeDevice = async (userId: string, logger: LoggingService) => {
  const deviceId = await Device.getId()
  const call = FirebaseFunctionsCallable({
    logger,
    name: 'auth-userSignedOut',
    payload: {deviceId, userId},
  })
  const timeout = new Promise(resolve => setTimeout(resolve, deviceRemovalTimeout))
  await Promise.race([Promise.allSettled([call, deleteUserDevice(userId, deviceId)]), timeout])
}

/** Sends the push token and a description of this device to the back end. */
const registerDevice =
  (userId: string, logger: LoggingService): AppThunk<void, UserDevicesRootState> =>
  dispatch => {
    void FirebaseUpdateFcmToken(userId, logger)
    dispatch(updateUserDevice(userId, logger)).catch(error =>
      logger.logError(error, 'failed to update user device'),
    )
  }

/** Reauthenticates the user with the account's password. Returns their sign-in address. */
const reauthenticate = async (user: User, password: string) => {
  const email = await LoginService.getSignInAddress(user)
  await LoginService.reauthenticateWithEmailAndPassword(email, password)
  return email
}

/** Updates the sign-in address in the store. */
const storeSignInAddress =
  (authEmail: string): AppThunk<void, AuthRootState> =>
  (dispatch, getState) => {
    const authPhoneNumber = selectAuthPhoneNumber(getState())
    const authProvider = selectAuthProvider(getState())
    dispatch(UpdateAuthProvider({authEmail, authPhoneNumber, authProvider}))
  }

export const LoginService = {
  getUser: () => {
    const user = currentUser()
    return user?.uid ? user : null
  },

  /**
   * The account's current sign-in address. Reloads the user first, because the Firebase client may
   * have an older one.
   */
  getSignInAddress: async (user: User | null = LoginService.getUser()): Promise<string> => {
    if (user) await reload(user)
    return LoginService.getUser()?.email ?? ''
  },

  /** Attaches the listeners for the session and schedules the rest. Throws if that fails. */
  handleSignIn:
    (userId: string, logger: LoggingService): AppThunk =>
    dispatch => {
      try {
        // The previous user's notifications must not be shown to the next user.
        if (isSignedOut()) {
          NotificationsService.removeAllNotifications().catch(error =>
            logger.logError(error, 'failed to remove notifications'),
          )
        }
        recordSignIn()
        const useEmulators = LaunchArgumentOverrides.useFirebaseEmulators ?? false
        dispatch(AuthFirebase.AttachAllUserListeners(userId, useEmulators, logger))
        const isSameSession = createSessionCheck()
        setTimeout(() => {
          if (!isSameSession()) return
          dispatch(registerDevice(userId, logger))
          dispatch(completeUserSettings(userId)).catch(error =>
            logger.logError(error, 'failed to complete user settings'),
          )
        }, deviceRegistrationDelay)
      } catch (error) {
        logger.logError(error, 'error handling sign-in')
        showSystemAlert(t('shared:genericErrorShort'), t('login:signInFailed'))
        throw error
      }
    },

  /**
   * Throws only if the user is still signed in afterwards; the session then continues. Another user
   * who has signed in from another browser tab stays signed in.
   */
  signOut:
    (logger: LoggingService, leavingUserId = ''): AppThunk<Promise<void>, AuthRootState> =>
    async (dispatch, getState) => {
      const userId = leavingUserId || selectActiveUserId(getState())
      const isInClient = () => {
        const user = currentUser()
        return user !== null && (userId === '' || user.uid === userId)
      }
      const attempt = async (step: () => Promise<unknown> | void) => {
        try {
          await step()
        } catch (error) {
          logger.logError(error, 'error handling sign-out')
        }
      }
      recordSignOut(userId)
      // First of all: listeners would otherwise refill the slices that the sign-out clears.
      await attempt(CleanUpAllSharedListeners)
      // Right after app start, the Firebase client may not have restored the user yet.
      await attempt(untilAuthStateReady)
      if (userId && isInClient()) await attempt(() => removeDevice(userId, logger))
      // Not awaited: the sign-out doesn't depend on it.
      void attempt(NotificationsService.removeAllNotifications)
      // Not awaited either: without a connection it is retried later.
      void attempt(deleteOldPushToken)
      await attempt(signOutOfGoogle)
      try {
        if (isInClient()) await signClientOut(FirebaseAuth())
      } catch (error) {
        logger.logError(error, 'error handling sign-out')
        dispatch(LoginService.handleSignIn(userId, logger))
        throw error
      }
    },

  reauthenticateWithEmailAndPassword: (email: string, password: string) => {
    const user = LoginService.getUser()
    return user
      ? reauthenticateWithCredential(user, EmailAuthProvider.credential(email, password))
      : signInWithEmailAndPassword(FirebaseAuth(), email, password)
  },

  /**
   * Without a password, changes only the contact address, immediately. With one, e-mails a code to
   * the new address; entering it changes both the contact and the sign-in address. Returns whether
   * a code was sent: none is needed if the user already signs in with that address.
   */
  changeEmail:
    (request: {
      build: string
      newEmail: string
      password?: string
    }): AppThunk<Promise<boolean>, AuthRootState> =>
    async dispatch => {
      const {build, newEmail, password} = request
      await untilAuthStateReady()
      const user = LoginService.getUser()
      if (!user) return false
      const signInAddress = password && (await reauthenticate(user, password))
      if (signInAddress) dispatch(storeSignInAddress(signInAddress))
      if (!password || signInAddress === newEmail.toLowerCase()) {
        await UserSettingsFirebase.UpdateUserSettings(user.uid, {email: newEmail})
        return false
      }
      await dispatch(AuthFirebase.SendSignInCodeEmail({build, email: newEmail, isNewLogin: true}))
      return true
    },

  /**
   * Handles a changed sign-in address. The back end has signed out all other devices and removed
   * their records, so this device registers again.
   */
  handleNewSignInAddress:
    (authEmail: string, logger: LoggingService): AppThunk<Promise<void>, LoginRootState> =>
    async dispatch => {
      const user = LoginService.getUser()
      if (!user) return
      dispatch(registerDevice(user.uid, logger))
      // Otherwise the Firebase client gets the new address only at the next start.
      await reload(user).catch(() => undefined)
      dispatch(storeSignInAddress(authEmail))
    },

  changePassword:
    (
      {currentPassword, newPassword}: {currentPassword: string; newPassword: string},
      logger: LoggingService,
    ): AppThunk<Promise<void>, UserDevicesRootState> =>
    async dispatch => {
      await untilAuthStateReady()
      const user = LoginService.getUser()
      if (!user) return
      const email = await reauthenticate(user, currentPassword)
      try {
        await updatePassword(LoginService.getUser() ?? user, newPassword)
      } catch (error) {
        if (getErrorCode(error) !== 'auth/network-request-failed') throw error
        // The response may have been lost after the change. In that case the new password already
        // works.
        await LoginService.reauthenticateWithEmailAndPassword(email, newPassword).catch(() => {
          throw error
        })
      }
      dispatch(registerDevice(user.uid, logger))
    },
}
