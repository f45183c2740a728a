import {useEffect, useEffectEvent, useRef, useState} from 'react'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {digitsOf} from '@/model/auth/phoneVerification/number/phoneNumbers'
import {isResponseLost} from '@/model/data/calls/lostResponses'
import {getErrorCode} from '@/model/data/getErrorCode'

export type EmailVerificationUiState =
  'ERROR_SIGNING_IN' | 'ERROR_VERIFICATION_CODE' | 'PENDING_SIGN_IN_LINK' | 'SIGNING_IN' | 'SUCCESS'

export type EmailVerificationSteps = {
  activeUserId: string
  /** Whether a signed-in user verifies an address, instead of signing in. */
  isForSignedInUser?: boolean
  /** Called when the user is signed in and no longer needs a code. */
  onObsolete?: () => void
  /** Called when the user cancels. */
  onReset?: () => void
  /** Signs in with the given link, or with `signInLink` by default. */
  onSignIn: (link?: string) => Promise<unknown>
  /** Returns the sign-in link for a code. For a wrong code, returns '' or 'bad-request'. */
  onSignInLinkFromVerificationCode: (code: string) => Promise<string>
  onSuccess?: () => void
  onVerifiedWithVerificationCode: (code: string) => Promise<unknown>
  onVerifyEmail: () => Promise<unknown>
  /** The emailed link after it has been opened on any device; '' before. */
  signInLink: string
}

export const isDisconnected = (error: unknown) =>
  isResponseLost(error) || getErrorCode(error) === 'auth/network-request-failed'

const eventProperties = {authProvider: 'email', context: 'login'}

/** Some promises reject without an error. */
const getErrorText = (error: unknown) =>
  error instanceof Error ? error.message : String(error ?? '')

export const isCode = (text: string) => digitsOf(text).length === 6

/** Pasted codes may have spaces, or text around them. */
export const readCode = (text: string) => (isCode(text) ? digitsOf(text) : text.trim())

/** Signs in with the emailed code or link, whichever the user uses first. */
export const useEmailVerification = ({
  activeUserId,
  isForSignedInUser = false,
  onObsolete,
  onReset,
  onSignIn,
  onSignInLinkFromVerificationCode,
  onSuccess,
  onVerifiedWithVerificationCode,
  onVerifyEmail,
  signInLink,
}: EmailVerificationSteps) => {
  const logger = useLoggingService()
  const [state, setState] = useState<EmailVerificationUiState>('PENDING_SIGN_IN_LINK')
  const [failure, setFailure] = useState<unknown>(null)
  const [lastLinkAttempt, setLastLinkAttempt] = useState('')
  const isCanceled = useRef(false)

  const fail = (error: unknown, next: EmailVerificationUiState) => {
    if (isCanceled.current) return
    logger.logEvent(AnalyticsEvent.LOGIN_EMAIL_FAILURE, {
      ...eventProperties,
      error: getErrorText(error),
    })
    setFailure(error)
    setState(next)
  }

  const succeed = () => {
    if (isCanceled.current) return
    setTimeout(() => logger.logEvent(AnalyticsEvent.LOGIN_EMAIL_VERIFIED, eventProperties), 100)
    setState('SUCCESS')
    onSuccess?.()
  }

  const submitCode = async (code: string) => {
    setFailure(null)
    setState('SIGNING_IN')
    let link = ''
    try {
      link = await onSignInLinkFromVerificationCode(code)
    } catch (error) {
      fail(error, 'ERROR_VERIFICATION_CODE')
      return
    }
    if (isCanceled.current) return
    if (!link || link === 'bad-request') {
      setState('ERROR_VERIFICATION_CODE')
      return
    }
    logger.logEvent(AnalyticsEvent.LOGIN_EMAIL_SIGNING_IN, eventProperties)
    try {
      await onSignIn(link)
      if (isCanceled.current) return
      await onVerifiedWithVerificationCode(code)
      succeed()
    } catch (error) {
      // The code stays valid, so the user can submit it again when online.
      fail(error, isDisconnected(error) ? 'ERROR_VERIFICATION_CODE' : 'ERROR_SIGNING_IN')
    }
  }

  // Retries a failed link after the user has been signed in in another way.
  const linkAttempt = signInLink && `${activeUserId} ${signInLink}`
  if (linkAttempt !== lastLinkAttempt && state !== 'SIGNING_IN' && state !== 'SUCCESS') {
    setLastLinkAttempt(linkAttempt)
    if (linkAttempt) setState('SIGNING_IN')
  }
  const signInWithLink = useEffectEvent(async () => {
    logger.logEvent(AnalyticsEvent.LOGIN_EMAIL_SIGNING_IN, eventProperties)
    await onSignIn()
    if (!isCanceled.current) await onVerifyEmail()
  })
  const handleLinkSuccess = useEffectEvent(succeed)
  const handleLinkFailure = useEffectEvent((error: unknown) => {
    // The connection was lost right after the sign-in, as below.
    if (activeUserId && !isCanceled.current && isDisconnected(error)) onObsolete?.()
    else fail(error, 'ERROR_SIGNING_IN')
  })
  useEffect(() => {
    if (!lastLinkAttempt) return
    signInWithLink().then(
      () => handleLinkSuccess(),
      error => handleLinkFailure(error),
    )
  }, [lastLinkAttempt])

  // The user has signed in in another browser tab or before a reload, or the connection was lost right after
  // the sign-in.
  const isWaiting = state === 'PENDING_SIGN_IN_LINK' || state === 'ERROR_VERIFICATION_CODE'
  const isOver = isWaiting && !isForSignedInUser && activeUserId !== '' && !signInLink
  const end = useEffectEvent(() => onObsolete?.())
  useEffect(() => {
    if (isOver) end()
  }, [isOver])

  return {
    cancel: () => {
      isCanceled.current = true
      logger.logEvent(AnalyticsEvent.LOGIN_CANCEL, eventProperties)
      onReset?.()
    },
    failure,
    showInvalidCode: () => {
      setFailure(null)
      setState('ERROR_VERIFICATION_CODE')
    },
    state,
    submitCode,
  }
}
