import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {AttachUserInteractionsListener, LoadUserImpressionMetrics} from '@/model/analytics/counters'
import type {LoggingService} from '@/model/analytics/LoggingService'
import {randomUuid} from '@/model/device/randomUuid'
import {WaiversFirebase} from '@/model/content/waivers/WaiversFirebase'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {isResponseLost} from '@/model/data/calls/lostResponses'
import {attachListener} from '@/model/data/database/attachListener'
import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {Listeners, rememberSession} from '@/model/data/database/Listeners'
import {attachWhenReleased} from '@/model/data/listenerHold'
import {InAppBadgesFirebase} from '@/model/notifications/InAppBadgesFirebase'
import {NotificationsFirebase} from '@/model/notifications/NotificationsFirebase'
import {PaymentsFirebase} from '@/model/payments/PaymentsFirebase'
import {StripeFirebase} from '@/model/payments/StripeFirebase'
import type {AppThunk} from '@/model/store/thunk'
import {type AuthRootState, selectActiveUserId} from './authSelectors'
import {
  SignInWithEmailLinkOpened,
  SignInWithEmailReset,
  SignInWithEmailStarted,
} from './emailVerification/emailVerificationActions'
import {isEmailAddress} from './isEmailAddress'
import {listenForUserProfile} from './profiles/listenForUserProfile'
import {UserSettingsFirebase} from './settings/UserSettingsFirebase'

type PendingEmailSignInRecord = {signInLink?: string}

/** What the first screens don't show may wait for them. */
const restDelay = 5000

/** The attempt that a mailed link belongs to. Throws for what is no address. */
const secretOf = (signInLink: string) => new URL(signInLink).searchParams.get('secret') ?? ''

export const AuthFirebase = {
  /** Everything that the app follows for the person who is signed in. */
  AttachAllUserListeners:
    (userId: string, useEmulators: boolean, logger: LoggingService): AppThunk =>
    dispatch => {
      if (!userId) return
      dispatch(UserSettingsFirebase.ListenForUserSettings(userId))
      dispatch(listenForUserProfile(userId))
      dispatch(WaiversFirebase.AttachListenerForESignatureSummaryByUser(userId))
      dispatch(InAppBadgesFirebase.AttachListener(userId))

      const isSameSession = rememberSession()
      // Nothing on the first screen waits for the person's card, nor should it for the code behind it.
      attachWhenReleased(() => {
        if (isSameSession()) dispatch(StripeFirebase.UserListener(userId, logger))
      })
      setTimeout(
        () => {
          if (!isSameSession()) return
          dispatch(PaymentsFirebase.StripeSubscriptionsListener_ForActiveUser(userId))
          dispatch(NotificationsFirebase.AttachInAppNotificationsListener(userId))
          void dispatch(LoadUserImpressionMetrics(userId))
          dispatch(AttachUserInteractionsListener(userId))
        },
        useEmulators ? 0 : restDelay,
      )
    },

  /** Hears of the mailed link when it is opened, be it on another device. */
  AttachPendingEmailSignInListener:
    (userId: string, secret: string): AppThunk =>
    dispatch =>
      attachListener(
        Listeners,
        'SIGN_IN_EMAILS',
        secret,
        () =>
          FirebaseDatabase().ref(
            databasePath`/auth/pendingEmailVerificationByUser/${userId}/${secret}`,
          ),
        {
          value: snapshot => {
            const {signInLink = ''} = snapshot.val<PendingEmailSignInRecord>() ?? {}
            dispatch(SignInWithEmailLinkOpened(signInLink))
          },
        },
      ),

  DetachPendingEmailSignInListener: (secret: string) => {
    Listeners.SIGN_IN_EMAILS[secret]?.off?.()
    delete Listeners.SIGN_IN_EMAILS[secret]
  },

  SendPasswordResetEmail: async (email: string, build: string, logger: LoggingService) => {
    if (!isEmailAddress(email)) throw new Error('email-invalid')
    await FirebaseFunctionsCallable({
      logger,
      name: 'sendResetPasswordEmail',
      payload: {build, email},
    })
    logger.logEvent(AnalyticsEvent.ACCOUNT_PASSWORD_RESET_START)
  },

  /**
   * Mails a code and a link, either of which signs the person in. Somebody signed in gets a code alone,
   * which proves that the address is theirs, and with `isNewLogin` makes it the one they sign in by.
   */
  SendSignInCodeEmail:
    (request: {
      build: string
      email: string
      fullName?: string
      isNewLogin?: boolean
    }): AppThunk<Promise<void>, AuthRootState> =>
    async (dispatch, getState) => {
      const {build, email, fullName = '', isNewLogin} = request
      const secret = randomUuid()
      const userId = selectActiveUserId(getState())
      dispatch(SignInWithEmailStarted({email, fullName, isNewLogin, secret, userId}))
      try {
        await FirebaseFunctionsCallable({
          name: 'sendSignInCodeEmail',
          payload: {build, email, isNewLogin, secret},
        })
      } catch (error) {
        dispatch(SignInWithEmailReset())
        throw error
      }
    },

  /** After signing in with the link: the address is the person's own. */
  VerifyEmailDomain: async (build: string, email: string, signInLink: string) => {
    const secret = secretOf(signInLink)
    await FirebaseFunctionsCallable({name: 'verifyEmailDomain', payload: {build, email, secret}})
  },

  /**
   * The same after signing in with the code. Answers by whose logins, such as Google's, the account no
   * longer opens: a new address takes along those of the former one.
   */
  VerifiedWithVerificationCode: async (
    build: string,
    email: string,
    secret: string,
    verificationCode: string,
  ): Promise<readonly string[]> => {
    const {data} = await FirebaseFunctionsCallable<{closedLogins?: string[]} | null>({
      name: 'verifyEmailDomain',
      payload: {build, email, secret, verificationCode},
    })
    return data?.closedLogins ?? []
  },

  /** The link that the mailed code stands for, or 'bad-request'. Throws when no answer arrives. */
  SignInLinkFromVerificationCode: async (
    build: string,
    email: string,
    secret: string,
    verificationCode: string,
  ): Promise<string> => {
    try {
      const {data} = await FirebaseFunctionsCallable<string>({
        name: 'signInLinkFromCode',
        payload: {build, email, secret, verificationCode},
      })
      return data
    } catch (error) {
      if (isResponseLost(error)) throw error
      return 'bad-request'
    }
  },

  /** Hands a link that was opened here to the device that waits for it. */
  SignInLinkOpened: async (signInLink: string): Promise<'bad-request' | 'expired' | 'success'> => {
    try {
      const {data} = await FirebaseFunctionsCallable<{error?: string} | null>({
        name: 'signInLinkOpened',
        payload: {secret: secretOf(signInLink), signInLink},
      })
      const error = data?.error
      return error === 'bad-request' || error === 'expired' ? error : 'success'
    } catch {
      return 'bad-request'
    }
  },
}
