import {useEffect, useEffectEvent, useRef, useState} from 'react'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {isResponseLost} from '@/model/data/calls/lostResponses'
import {getErrorCode} from '@/model/data/getErrorCode'

export type EmailVerificationUiState =
  'ERROR_SIGNING_IN' | 'ERROR_VERIFICATION_CODE' | 'PENDING_SIGN_IN_LINK' | 'SIGNING_IN' | 'SUCCESS'

export type EmailVerificationSteps = {
  activeUserId: string
  onReset?: () => void
  /** Signs in with the given link, else with the delivered one. */
  onSignIn: (link?: string) => Promise<unknown>
  /** The link that a code stands for; none, or 'bad-request', for a wrong code. */
  onSignInLinkFromVerificationCode: (code: string) => Promise<string>
  onSuccess?: () => void
  onVerifiedWithVerificationCode: (code: string) => Promise<unknown>
  onVerifyEmail: () => Promise<unknown>
  /** The mailed link, once it has been opened somewhere. */
  signInLink: string
}

export const isDisconnected = (error: unknown) =>
  isResponseLost(error) || getErrorCode(error) === 'auth/network-request-failed'

const eventProperties = {authProvider: 'email', context: 'login'}

/** Some failures come without an error. */
const textOf = (error: unknown) => (error instanceof Error ? error.message : String(error ?? ''))

/** A Japanese keyboard writes wide digits. */
export const readCode = (text: string) => text.normalize('NFKC').trim()

export const isCode = (text: string) => /^\d{6}$/.test(readCode(text))

/** Signs in by the code or by the link of the mail, whichever comes first. */
export const useEmailVerification = ({
  activeUserId,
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
  // Whoever is here already only shows that the address is theirs.
  const [wasSignedIn] = useState(activeUserId !== '')
  const isAbandoned = useRef(false)

  const fail = (error: unknown, next: EmailVerificationUiState) => {
    if (isAbandoned.current) return
    logger.logEvent(AnalyticsEvent.LOGIN_EMAIL_FAILURE, {...eventProperties, error: textOf(error)})
    setFailure(error)
    setState(next)
  }

  const succeed = () => {
    if (isAbandoned.current) return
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
    if (isAbandoned.current) return
    if (!link || link === 'bad-request') {
      setState('ERROR_VERIFICATION_CODE')
      return
    }
    logger.logEvent(AnalyticsEvent.LOGIN_EMAIL_SIGNING_IN, eventProperties)
    try {
      await onSignIn(link)
      if (isAbandoned.current) return
      await onVerifiedWithVerificationCode(code)
      succeed()
    } catch (error) {
      // Once there is a connection again, the same code will do.
      fail(error, isDisconnected(error) ? 'ERROR_VERIFICATION_CODE' : 'ERROR_SIGNING_IN')
    }
  }

  // Somebody who got signed in after all makes a failed link worth another try.
  const linkAttempt = signInLink && `${activeUserId} ${signInLink}`
  if (linkAttempt !== lastLinkAttempt && state !== 'SIGNING_IN' && state !== 'SUCCESS') {
    setLastLinkAttempt(linkAttempt)
    if (linkAttempt) setState('SIGNING_IN')
  }
  const followLink = useEffectEvent(async () => {
    logger.logEvent(AnalyticsEvent.LOGIN_EMAIL_SIGNING_IN, eventProperties)
    await onSignIn()
    if (!isAbandoned.current) await onVerifyEmail()
  })
  const handleLinkSuccess = useEffectEvent(succeed)
  const handleLinkFailure = useEffectEvent((error: unknown) => fail(error, 'ERROR_SIGNING_IN'))
  useEffect(() => {
    if (!lastLinkAttempt) return
    followLink().then(
      () => handleLinkSuccess(),
      error => handleLinkFailure(error),
    )
  }, [lastLinkAttempt])

  // They got in another way, on another tab of the browser for one: no code is needed any more.
  const isWaiting = state === 'PENDING_SIGN_IN_LINK' || state === 'ERROR_VERIFICATION_CODE'
  const isOver = isWaiting && !wasSignedIn && activeUserId !== '' && !signInLink
  const end = useEffectEvent(() => onReset?.())
  useEffect(() => {
    if (isOver) end()
  }, [isOver])

  return {
    abandon: () => {
      isAbandoned.current = true
      logger.logEvent(AnalyticsEvent.LOGIN_CANCEL, eventProperties)
      onReset?.()
    },
    failure,
    refuseCode: () => {
      setFailure(null)
      setState('ERROR_VERIFICATION_CODE')
    },
    state,
    submitCode,
  }
}
