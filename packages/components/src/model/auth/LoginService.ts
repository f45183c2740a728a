import {LaunchArgumentOverrides} from '@/config/LaunchArgumentOverrides'
import type {LoggingService} from '@/model/analytics/LoggingService'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {getErrorCode} from '@/model/data/codeOf'
import {CleanUpAllSharedListeners, rememberSession} from '@/model/data/database/Listeners'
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
  userIsKnown,
} from '@/model/data/firebaseClients'
import {Device} from '@/model/device/device'
import {showSystemAlert} from '@/model/device/showSystemAlert'
import {NotificationsService} from '@/model/notifications/NotificationsService'
import {
  deleteOldPushToken,
  isNobodyThere,
  noteArrival,
  noteLeaving,
} from '@/model/notifications/push/pushesAtRest'
import {
  FirebaseUpdateFcmToken,
  forgetUserDevice,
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

const deviceDelay = 5000
const farewellLimit = 1000

/**
 * Has the back end forget this device. It must reach the back end while the person is still signed
 * in, or their notifications go on arriving here; without a network nobody waits for long.
 */
const tellBackEnd = async (userId: string, logger: LoggingService) => {
  const deviceId = await Device.getId()
  const call = FirebaseFunctionsCallable({
    logger,
    name: 'auth-userSignedOut',
    payload: {deviceId, userId},
  })
  const limit = new Promise(resolve => setTimeout(resolve, farewellLimit))
  await Promise.race([Promise.allSettled([call, forgetUserDevice(userId, deviceId)]), limit])
}

/** Tells the back end how this device is reached, and what it is. */
const registerDevice =
  (userId: string, logger: LoggingService): AppThunk<void, UserDevicesRootState> =>
  dispatch => {
    void FirebaseUpdateFcmToken(userId, logger)
    dispatch(updateUserDevice(userId, logger)).catch(error =>
      logger.logError(error, 'failed to update user device'),
    )
  }

/** Proves who holds the phone, by the password of the account. */
const provePresence = async (user: User, password: string) => {
  const email = await LoginService.readLogin(user)
  await LoginService.reauthenticateWithEmailAndPassword(email, password)
  return email
}

/** The store knows by which address the person signs in. */
const keepLogin =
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

  /** The address that the account signs in by now, of which the client may not have heard yet. */
  readLogin: async (user: User | null = LoginService.getUser()): Promise<string> => {
    if (user) await reload(user)
    return LoginService.getUser()?.email ?? ''
  },

  /** Sets the session up without waiting for anything; throws when that fails. */
  handleSignIn:
    (userId: string, logger: LoggingService): AppThunk =>
    dispatch => {
      try {
        // What the last person left on the screen is not for the next one.
        if (isNobodyThere()) {
          NotificationsService.removeAllNotifications().catch(error =>
            logger.logError(error, 'failed to remove notifications'),
          )
        }
        noteArrival()
        const useEmulators = LaunchArgumentOverrides.useFirebaseEmulators ?? false
        dispatch(AuthFirebase.AttachAllUserListeners(userId, useEmulators, logger))
        const isSameSession = rememberSession()
        setTimeout(() => {
          if (!isSameSession()) return
          dispatch(registerDevice(userId, logger))
          dispatch(completeUserSettings(userId)).catch(error =>
            logger.logError(error, 'failed to complete user settings'),
          )
        }, deviceDelay)
      } catch (error) {
        logger.logError(error, 'error handling sign-in')
        showSystemAlert(t('shared:genericErrorShort'), t('login:signInFailed'))
        throw error
      }
    },

  /**
   * Fails only if the person is still signed in afterwards; then the session goes on. Whoever has
   * taken their place in the client, from another tab of the browser, stays.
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
      noteLeaving(userId)
      // At once: what still arrived would fill the slices that the sign-out empties.
      await attempt(CleanUpAllSharedListeners)
      // Whoever leaves at once may not have been reported yet: there would be nobody to sign out.
      await attempt(userIsKnown)
      if (userId && isInClient()) await attempt(() => tellBackEnd(userId, logger))
      // Nobody waits for the phone's notifications to go.
      void attempt(NotificationsService.removeAllNotifications)
      // Without a connection it stays to be done.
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
   * Without a password the address for mail changes at once, and not the one to sign in with. With one
   * both do, as soon as the code is entered that this mails to the new address. Answers whether it did:
   * the address that signs the person in already is proven.
   */
  changeEmail:
    (request: {
      build: string
      newEmail: string
      password?: string
    }): AppThunk<Promise<boolean>, AuthRootState> =>
    async dispatch => {
      const {build, newEmail, password} = request
      await userIsKnown()
      const user = LoginService.getUser()
      if (!user) return false
      const login = password && (await provePresence(user, password))
      if (login) dispatch(keepLogin(login))
      if (!password || login === newEmail.toLowerCase()) {
        await UserSettingsFirebase.UpdateUserSettings(user.uid, {email: newEmail})
        return false
      }
      await dispatch(AuthFirebase.SendSignInCodeEmail({build, email: newEmail, isNewLogin: true}))
      return true
    },

  /**
   * The person signs in by another address from now on. The back end has signed all other phones out and
   * forgotten their devices, so the one that goes on registers anew.
   */
  noteNewLogin:
    (authEmail: string, logger: LoggingService): AppThunk<Promise<void>, LoginRootState> =>
    async dispatch => {
      const user = LoginService.getUser()
      if (!user) return
      dispatch(registerDevice(user.uid, logger))
      // Else the client learns of it at the next start.
      await reload(user).catch(() => undefined)
      dispatch(keepLogin(authEmail))
    },

  changePassword:
    (
      {currentPassword, newPassword}: {currentPassword: string; newPassword: string},
      logger: LoggingService,
    ): AppThunk<Promise<void>, UserDevicesRootState> =>
    async dispatch => {
      await userIsKnown()
      const user = LoginService.getUser()
      if (!user) return
      const email = await provePresence(user, currentPassword)
      try {
        await updatePassword(LoginService.getUser() ?? user, newPassword)
      } catch (error) {
        if (getErrorCode(error) !== 'auth/network-request-failed') throw error
        // The answer may have got lost after the change: then the new password lets its owner in already.
        await LoginService.reauthenticateWithEmailAndPassword(email, newPassword).catch(() => {
          throw error
        })
      }
      dispatch(registerDevice(user.uid, logger))
    },
}
