import {useRef, useState} from 'react'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {isSupportedCountry} from '@/model/auth/phoneVerification/number/countryTable'
import {internationalNumber} from '@/model/auth/phoneVerification/number/phoneNumbers'
import {getErrorDetails} from '@/model/auth/phoneVerification/getErrorDetails'
import type {VerificationAdapter} from '@/model/auth/phoneVerification/VerificationAdapter'
import {refusalKey} from '@/model/data/calls/refusals'
import type {TextKey} from '@/translations/textKeys'
import {useTranslation} from '@/translations/useTranslation'

type CodeRequest = {
  country: string
  /** Only passed to `onBeforeRequest`. */
  fullName?: string
  /** National number, digits only. */
  phoneNumber: string
}

type CodeRequestOptions = {
  context: string
  /** Throws to prevent the request. */
  onBeforeRequest?: (request: CodeRequest & {formattedPhoneNumber: string}) => Promise<void>
  verificationAdapter: VerificationAdapter
}

const errorTexts: Partial<Record<string, TextKey>> = {
  'auth/invalid-phone-number': 'phoneVerification:requestErrorInvalidPhoneNumber',
  'auth/user-not-found': 'phoneVerification:requestErrorUserNotFound',
  timeout: 'shared:timeoutError',
}

const idle = {error: '', loading: false, verificationId: ''}

/** Sends an SMS code to a phone number. */
export const usePhoneNumberConfirmationCodeRequest = ({
  context,
  onBeforeRequest,
  verificationAdapter,
}: CodeRequestOptions) => {
  const logger = useLoggingService()
  const {t} = useTranslation()
  const [state, setState] = useState(idle)
  const lastRequest = useRef(0)

  const reset = () => {
    lastRequest.current += 1
    setState(idle)
  }

  const showError = (textKey: TextKey) => {
    setState({...idle, error: t(textKey)})
    return null
  }

  /** Resolves to null if no code was sent. */
  const requestVerificationId = async (request: CodeRequest): Promise<string | null> => {
    const {country, phoneNumber} = request
    const properties = {context, country, prevError: state.error}
    if (!isSupportedCountry(country)) {
      logger.logEvent(AnalyticsEvent.PhoneVerification_PhoneInputError, {
        ...properties,
        type: 'invalid-country',
      })
      return showError('phoneVerification:requestErrorInvalidCountry')
    }
    if (!phoneNumber) return showError('phoneVerification:requestErrorPhoneNumberRequired')

    lastRequest.current += 1
    const ownRequest = lastRequest.current
    const isOutdated = () => lastRequest.current !== ownRequest
    const formattedPhoneNumber = internationalNumber(country, phoneNumber)
    setState({...idle, loading: true})
    try {
      await onBeforeRequest?.({...request, formattedPhoneNumber})
      // Doesn't send a code if the user has left the form.
      if (isOutdated()) return null
      logger.logEvent(AnalyticsEvent.PhoneVerification_CodeRequested, properties)
      const sent = await verificationAdapter.generateVerificationId(formattedPhoneNumber, logger)
      if (sent.state === 'verified') {
        logger.logEvent(AnalyticsEvent.PhoneVerification_UserAutoVerified, properties)
      }
      logger.logEvent(AnalyticsEvent.PhoneVerification_VerificationIdReceived, properties)
      if (isOutdated()) return null
      setState({...idle, verificationId: sent.verificationId})
      return sent.verificationId
    } catch (error) {
      const {errorCode = '', message} = getErrorDetails(error)
      if (errorCode !== 'auth/user-not-found') {
        logger.logEvent(AnalyticsEvent.PhoneVerification_PhoneInputError, {
          ...properties,
          errorCode,
          message,
          type: 'verification-id-error',
        })
      }
      if (isOutdated()) return null
      return showError(
        errorTexts[errorCode] ?? refusalKey(error) ?? 'phoneVerification:requestErrorSubmitFailed',
      )
    }
  }

  return {...state, requestVerificationId, reset}
}
