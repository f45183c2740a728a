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
import {Listeners, createSessionCheck} from '@/model/data/database/Listeners'
import {runWhenReleased} from '@/model/data/deferredRequests'
import {FirebaseAuth} from '@/model/data/FirebaseAuth'
import {signInWithCustomToken} from '@/model/data/firebaseClients'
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
import type {EmailVerificationState} from './emailVerification/emailVerificationSlice'
import {isEmailAddress} from './isEmailAddress'
import {listenForUserProfile} from './profiles/listenForUserProfile'
import {UserSettingsFirebase} from './settings/UserSettingsFirebase'

type EmailSignInRootState = AuthRootState & {emailVerification: EmailVerificationState}
type PendingEmailSignInRecord = {signInLink?: string}

/** Delays listeners whose data the first screen doesn't show. */
const secondaryListenersDelay = 5000

/**
 * Returns the `secret` that identifies the sign-in attempt of an e-mailed link. Throws if the link
 * isn't a URL.
 */
const getSecret = (signInLink: string) => new URL(signInLink).searchParams.get('secret') ?? ''

export const AuthFirebase = {
  /** Attaches the listeners for the signed-in user's own data. */
  AttachAllUserListeners:
    (userId: string, useEmulators: boolean, logger: LoggingService): AppThunk =>
    dispatch => {
      if (!userId) return
      dispatch(UserSettingsFirebase.ListenForUserSettings(userId))
      dispatch(listenForUserProfile(userId))
      dispatch(WaiversFirebase.AttachListenerForESignatureSummaryByUser(userId))
      dispatch(InAppBadgesFirebase.AttachListener(userId))

      const isSameSession = createSessionCheck()
      // The first screen shows no payment card, so the Stripe listener and its code load later.
      runWhenReleased(() => {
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
        useEmulators ? 0 : secondaryListenersDelay,
      )
    },

  /** Receives the e-mailed sign-in link when it is opened, possibly on another device. */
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
   * E-mails a code and a link, either of which signs the user in. A user who is already signed in
   * gets only a code to verify the address; with `isNewLogin` the address then becomes the one to
   * sign in with.
   */
  SendSignInCodeEmail:
    (request: {
      build: string
      email: string
      fullName?: string
      isNewLogin?: boolean
    }): AppThunk<Promise<void>, EmailSignInRootState> =>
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
        // Keeps the code entry of a later attempt open.
        const {emailVerificationSecret} = getState().emailVerification
        if (emailVerificationSecret === secret) dispatch(SignInWithEmailReset())
        throw error
      }
    },

  /** Marks the address as verified after a sign-in with the link. */
  VerifyEmailDomain: async (build: string, email: string, signInLink: string) => {
    const secret = getSecret(signInLink)
    await FirebaseFunctionsCallable({name: 'verifyEmailDomain', payload: {build, email, secret}})
  },

  /**
   * Marks the address as verified after a sign-in with the code. Returns the sign-in providers
   * (such as Google) that were removed from the account, because a new address replaces those
   * linked to the old one.
   */
  VerifiedWithVerificationCode: async (
    build: string,
    email: string,
    secret: string,
    verificationCode: string,
  ): Promise<readonly string[]> => {
    type Response = {closedLogins?: string[]; customToken?: string} | null
    const {data} = await FirebaseFunctionsCallable<Response>({
      name: 'verifyEmailDomain',
      payload: {build, email, secret, verificationCode},
    })
    // In production, a new sign-in address also ends the session of this device.
    if (data?.customToken) await signInWithCustomToken(FirebaseAuth(), data.customToken)
    return data?.closedLogins ?? []
  },

  /**
   * Returns the sign-in link for an e-mailed code, or 'bad-request'. Throws if the response is
   * lost.
   */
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

  /** Passes a link that was opened here to the device on which the sign-in was started. */
  SignInLinkOpened: async (signInLink: string): Promise<'bad-request' | 'expired' | 'success'> => {
    try {
      const {data} = await FirebaseFunctionsCallable<{error?: string} | null>({
        name: 'signInLinkOpened',
        payload: {secret: getSecret(signInLink), signInLink},
      })
      const error = data?.error
      return error === 'bad-request' || error === 'expired' ? error : 'success'
    } catch {
      return 'bad-request'
    }
  },
}
