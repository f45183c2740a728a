import {useRef, useState} from 'react'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {getErrorDetails} from '@/model/auth/phoneVerification/getErrorDetails'
import {
  autoVerifiedId,
  type VerificationAdapter,
  type VerificationResult,
} from '@/model/auth/phoneVerification/VerificationAdapter'
import {TimeoutError, withTimeout} from '@/model/time/withTimeout'
import type {TextKey} from '@/translations/textKeys'
import {useTranslation} from '@/translations/useTranslation'
import {useUpdateUserSettingsMutation} from './useUpdateUserSettingsMutation'

/** Unknown errors have no message; the user is referred to support. */
export type CodeError = {isUnknown: boolean; message: string}

type CodeCheckOptions = {
  context: string
  onSuccess?: (result: VerificationResult) => void
  timeoutMs?: number
  verificationAdapter: VerificationAdapter
}

const errorTexts: Partial<Record<string, TextKey>> = {
  // Shown as a wrong code, since requesting another code helps in both cases.
  'auth/code-expired': 'phoneVerification:codeErrorInvalidCode',
  'auth/invalid-verification-code': 'phoneVerification:codeErrorInvalidCode',
  'auth/network-request-failed': 'shared:timeoutError',
  'auth/provider-already-linked': 'phoneVerification:codeErrorProviderAlreadyLinked',
  'auth/requires-recent-login': 'phoneVerification:codeErrorSignInAgain',
  'auth/session-expired': 'phoneVerification:codeErrorInvalidCode',
  timeout: 'shared:timeoutError',
}

const idle: {error: CodeError | null; loading: boolean} = {error: null, loading: false}

/** Verifies a code, then stores the phone number in the user's settings. */
export const usePhoneNumberCodeValidationRequest = ({
  context,
  onSuccess,
  timeoutMs = 20_000,
  verificationAdapter,
}: CodeCheckOptions) => {
  const logger = useLoggingService()
  const {t} = useTranslation()
  const [state, setState] = useState(idle)
  const lastCheck = useRef(0)
  const {mutate: updateUserSettings} = useUpdateUserSettingsMutation()

  const reset = () => {
    lastCheck.current += 1
    setState(idle)
  }

  const requestConfirmation = async (attempt: {code: string; verificationId: string}) => {
    const properties = {context, verificationId: attempt.verificationId}
    if (attempt.verificationId !== autoVerifiedId && !/\d{6}/.test(attempt.code)) {
      logger.logEvent(AnalyticsEvent.PhoneVerification_CodeError, {
        ...properties,
        type: 'invalid-input',
      })
      const message = t('phoneVerification:codeErrorInvalidCode')
      setState({error: {isUnknown: false, message}, loading: false})
      return false
    }

    const accept = (result: VerificationResult) => {
      logger.logEvent(AnalyticsEvent.PhoneVerification_CodeVerified, {
        ...properties,
        phoneNumberReturned: Boolean(result.user.phoneNumber),
        userReturned: true,
      })
      updateUserSettings({phoneNumber: result.user.phoneNumber ?? '', type: 'userSettings'})
      onSuccess?.(result)
    }

    lastCheck.current += 1
    const ownCheck = lastCheck.current
    const show = (next: typeof idle) => {
      if (lastCheck.current === ownCheck) setState(next)
    }
    show({error: null, loading: true})
    logger.logEvent(AnalyticsEvent.PhoneVerification_CodeVerificationStart, properties)
    const verification = verificationAdapter.verifyCode(attempt)
    try {
      accept(await withTimeout(verification, timeoutMs))
      show(idle)
      return true
    } catch (error) {
      const {errorCode, message} = getErrorDetails(error)
      logger.logEvent(AnalyticsEvent.PhoneVerification_CodeError, {
        ...properties,
        errorCode,
        message,
        type: 'verification-error',
      })
      const textKey = errorTexts[errorCode ?? '']
      show({
        error: {isUnknown: !textKey, message: textKey ? t(textKey) : ''},
        loading: false,
      })
      if (error instanceof TimeoutError) {
        // Firebase Auth may still accept the code after the timeout, which signs the user in.
        verification.then(
          result => {
            accept(result)
            show(idle)
          },
          () => undefined,
        )
      }
      return false
    }
  }

  return {...state, requestConfirmation, reset}
}
