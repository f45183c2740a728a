import {useEffect, useEffectEvent, useRef, useState} from 'react'
import {useSelector} from 'react-redux'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import type {EventProperties} from '@/model/analytics/eventProperties'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {AuthFirebase} from '@/model/auth/AuthFirebase'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {isEmailAddress} from '@/model/auth/isEmailAddress'
import {getErrorDetails} from '@/model/auth/phoneVerification/getErrorDetails'
import {getErrorCode} from '@/model/data/getErrorCode'
import {FirebaseAuth} from '@/model/data/FirebaseAuth'
import {fetchSignInMethodsForEmail, signInAnonymously} from '@/model/data/firebaseClients'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {selectEmailBeingVerified} from '../../emailVerification/emailVerificationSelectors'
import {LoginState, stateForPasswordFailure, stateForSignInMethods} from './loginState'
import {signInWithPassword} from './signInWithPassword'

type LoginScreenOptions = {context: string; onReset?: () => void; onSuccess?: () => void}

/**
 * State of an email sign-in: finds the account's sign-in method, then signs in with a password or sends a
 * code.
 */
export const useLoginScreenState = ({context, onReset, onSuccess}: LoginScreenOptions) => {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const {BUILD_VARIANT_STRING} = useZorviConfig()
  const activeUserId = useSelector(selectActiveUserId)
  const emailBeingVerified = useSelector(selectEmailBeingVerified)
  const [state, setState] = useState<LoginState>(LoginState.EMAIL_REQUIRED)
  const [accountHasPassword, setAccountHasPassword] = useState(false)
  const lastAttempt = useRef(0)
  const lastEmail = useRef('')
  const base = {authProvider: 'email', context}

  /** Responses to earlier attempts no longer change the state. */
  const startAttempt = (firstState: LoginState) => {
    lastAttempt.current += 1
    const ownAttempt = lastAttempt.current
    const isCurrent = () => lastAttempt.current === ownAttempt
    setState(firstState)
    return {
      isCurrent,
      proceed: (next: LoginState) => {
        if (isCurrent()) setState(next)
      },
    }
  }

  // Closing the form ends its attempt.
  useEffect(
    () => () => {
      lastAttempt.current += 1
    },
    [],
  )

  const reset = () => {
    setAccountHasPassword(false)
    startAttempt(LoginState.EMAIL_REQUIRED)
    onReset?.()
  }

  const logSuccess = (properties: EventProperties) => {
    logger.logEvent(AnalyticsEvent.LOGIN_SUCCESS, properties)
    // Logged again after analytics has identified the user.
    setTimeout(() => logger.logEvent(AnalyticsEvent.LOGIN_SUCCESS, properties), 1000)
  }

  const logFailure = (properties: EventProperties) =>
    logger.logEvent(AnalyticsEvent.LOGIN_ERROR, {...base, ...properties})

  const sendCode = async (email: string, isCurrent: () => boolean): Promise<LoginState> => {
    try {
      await signInAnonymously(FirebaseAuth())
      if (!isCurrent()) return LoginState.EMAIL_REQUIRED
      logger.logEvent(AnalyticsEvent.LOGIN_EMAIL_SENT, {
        context: 'login',
        email,
        method: 'emailLink',
      })
      await dispatch(
        AuthFirebase.SendSignInCodeEmail({build: BUILD_VARIANT_STRING, email, fullName: ''}),
      )
      return LoginState.EMAIL_LINK_SENT
    } catch (error) {
      logger.logError(error, 'error sending email link')
      logFailure({email, error: 'send-signin-link-failed'})
      // The address is valid, but has reached the daily limit of emails.
      return getErrorCode(error) === 'resource-exhausted'
        ? LoginState.ERROR_DISABLED
        : LoginState.EMAIL_ERROR
    }
  }

  const onSubmitEmail = async (email: string) => {
    if (!isEmailAddress(email)) {
      logFailure({email, error: 'invalid-email'})
      startAttempt(LoginState.EMAIL_ERROR)
      return
    }
    const {isCurrent, proceed} = startAttempt(LoginState.EMAIL_SUBMITTED)
    try {
      const methods = await fetchSignInMethodsForEmail(FirebaseAuth(), email)
      // Doesn't send a code if the user has gone back.
      if (!isCurrent()) return
      setAccountHasPassword(methods.includes('password'))
      const next = stateForSignInMethods(methods)
      if (next === LoginState.ERROR_OTHER) logFailure({email, error: 'no-account'})
      if (next !== LoginState.EMAIL_LINK_SENT) return proceed(next)
      const result = await sendCode(email, isCurrent)
      // A failure also closes the code entry, which would reset the state.
      if (result !== LoginState.EMAIL_LINK_SENT && isCurrent()) lastEmail.current = ''
      proceed(result)
    } catch (error) {
      const {errorCode: code} = getErrorDetails(error)
      logFailure({code, email, error: 'unknown'})
      const isOffline = code === 'auth/network-request-failed'
      proceed(isOffline ? LoginState.ERROR_NETWORK : LoginState.ERROR_OTHER)
    }
  }

  const onSubmitEmailPassword = async (enteredEmail: string, password: string) => {
    const email = enteredEmail.trim()
    if (!password.trim()) {
      startAttempt(LoginState.PASSWORD_MISSING)
      return
    }
    const {proceed} = startAttempt(LoginState.PASSWORD_SUBMITTED)
    try {
      const {user} = await signInWithPassword(email, password)
      logSuccess({...base, isRegistration: false, userId: user.uid})
      proceed(LoginState.SUCCESS)
      onSuccess?.()
    } catch (error) {
      const {errorCode: code} = getErrorDetails(error)
      proceed(stateForPasswordFailure(code))
      logFailure({code, email})
    }
  }

  const onSuccessfulSmsLogin = ({isLoggingIn, userId}: {isLoggingIn: boolean; userId: string}) => {
    logSuccess({...base, authProvider: 'sms', isRegistration: !isLoggingIn, userId})
    startAttempt(LoginState.SUCCESS)
  }

  // Runs when the code entry has been closed.
  const handleEmailBeingVerified = useEffectEvent((email: string) => {
    if (lastEmail.current && !email) reset()
    else lastEmail.current = email
  })
  useEffect(() => handleEmailBeingVerified(emailBeingVerified), [emailBeingVerified])

  return {
    accountHasPassword,
    activeUserId,
    onBackToEmail: () => {
      logger.logEvent(AnalyticsEvent.BACK)
      startAttempt(LoginState.EMAIL_REQUIRED)
    },
    onReset: reset,
    onSubmitEmail,
    onSubmitEmailPassword,
    onSuccessfulSmsLogin,
    onSwitchToPassword: () => {
      startAttempt(LoginState.PASSWORD_REQUIRED)
    },
    state,
  }
}
