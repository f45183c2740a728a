import {useState} from 'react'
import {Keyboard, Linking} from 'react-native'
import {Addresses} from '@/config/settings'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {getErrorDetails} from '@/model/auth/phoneVerification/getErrorDetails'
import type {
  VerificationAdapter,
  VerificationResult,
} from '@/model/auth/phoneVerification/VerificationAdapter'
import {useTranslation} from '@/translations/useTranslation'
import {usePhoneNumberCodeValidationRequest} from '../../phoneVerification/usePhoneNumberCodeValidationRequest'
import {usePhoneNumberConfirmationCodeRequest} from '../../phoneVerification/usePhoneNumberConfirmationCodeRequest'
import {type AuthForm, State} from '../loginFormState'
import {checkFullName} from './checkFullName'
import {useOnBeforeSendSmsVerificationCode} from './useOnBeforeSendSmsVerificationCode'

/** The submitted values, shown above the code and when the user goes back. */
export type SmsInput = {
  country: string
  fullName: string
  maskedPhoneNumber: string
  phoneNumber: string
}

export type PhoneNumberValues = {
  country: string
  formattedPhoneNumber: string
  fullName: string
  phoneNumber: string
}

type SmsAuthOptions = {
  isLoggingIn: boolean
  onSuccess: (signedIn: {input: SmsInput; verificationResult: VerificationResult}) => void
  setAuthMethod: (form: AuthForm) => void
  setState: (state: State) => void
  verificationAdapter: VerificationAdapter
}

const noInput: SmsInput = {country: '', fullName: '', maskedPhoneNumber: '', phoneNumber: ''}

/** Handles both steps of an SMS sign-in: submitting the phone number and the code. */
export const useSmsAuthHandlers = ({
  isLoggingIn,
  onSuccess,
  setAuthMethod,
  setState,
  verificationAdapter,
}: SmsAuthOptions) => {
  const logger = useLoggingService()
  const {t} = useTranslation()
  const context = isLoggingIn ? 'sms-login' : 'sms-registration'
  const [verificationInput, setVerificationInput] = useState(noInput)
  const [nameError, setNameError] = useState('')

  const verificationCodeRequest = usePhoneNumberConfirmationCodeRequest({
    context,
    onBeforeRequest: useOnBeforeSendSmsVerificationCode({context, isLoggingIn}),
    verificationAdapter,
  })
  const codeValidationRequest = usePhoneNumberCodeValidationRequest({
    context,
    onSuccess: verificationResult => onSuccess({input: verificationInput, verificationResult}),
    verificationAdapter,
  })

  const handlePhoneNumberSubmit = async (values: PhoneNumberValues) => {
    const {country, formattedPhoneNumber, fullName, phoneNumber} = values
    logger.logEvent(AnalyticsEvent.Login_SMS_CodeRequestStart, {
      context,
      country,
      fullName,
      requestAlreadyInProgress: verificationCodeRequest.loading,
    })
    if (verificationCodeRequest.loading) return

    const nameProblem = isLoggingIn ? null : checkFullName(fullName)
    setNameError(nameProblem ? t(nameProblem.textKey) : '')
    if (nameProblem) {
      logger.logEvent(AnalyticsEvent.Login_SMS_CodeRequestFailed, {type: nameProblem.type})
      return
    }

    Keyboard.dismiss()
    setVerificationInput({country, fullName, maskedPhoneNumber: formattedPhoneNumber, phoneNumber})
    try {
      const verificationId = await verificationCodeRequest.requestVerificationId({
        country,
        fullName,
        phoneNumber,
      })
      if (!verificationId) {
        logger.logEvent(AnalyticsEvent.Login_SMS_CodeRequestFailed, {type: 'no-id-returned'})
        return
      }
      setState(State.AUTH_STARTED)
      setAuthMethod('code')
      logger.logEvent(AnalyticsEvent.Login_SMS_CodeRequestSuccess, {
        context,
        country,
        fullName,
        verificationId,
      })
    } catch (error) {
      const {message} = getErrorDetails(error)
      logger.logEvent(AnalyticsEvent.Login_SMS_CodeRequestFailed, {
        message,
        type: 'id-generation-error',
      })
      throw error
    }
  }

  const handleVerificationCodeSubmit = async ({code}: {code: string}) => {
    const {verificationId} = verificationCodeRequest
    const properties = {context, verificationId}
    Keyboard.dismiss()
    logger.logEvent(AnalyticsEvent.Login_SMS_CodeVerificationStart, properties)
    try {
      const isRight = await codeValidationRequest.requestConfirmation({code, verificationId})
      if (isRight) logger.logEvent(AnalyticsEvent.Login_SMS_CodeVerificationSuccess, properties)
    } catch (error) {
      logger.logEvent(AnalyticsEvent.Login_SMS_CodeVerificationFailed, {
        ...properties,
        ...getErrorDetails(error),
      })
      throw error
    }
  }

  const emailSupport = async () => {
    logger.logEvent(AnalyticsEvent.UserSettings_ZorviSupport, {context})
    const subject = encodeURIComponent(t('errorFallbacks:emailSubject'))
    const body = encodeURIComponent(t('errorFallbacks:emailBody'))
    try {
      await Linking.openURL(`mailto:${Addresses.support}?subject=${subject}&body=${body}`)
    } catch (error) {
      // The text also shows the address, for users without an email app.
      logger.logWarning(error, 'no mail composer', {context})
    }
  }

  const handleResend = async () => {
    if (codeValidationRequest.error?.isUnknown) return emailSupport()
    const {country, fullName, phoneNumber} = verificationInput
    logger.logEvent(AnalyticsEvent.PhoneVerification_CodeResent, {
      context,
      country,
      fullName,
      resendRequestAlreadyInProgress: verificationCodeRequest.loading,
    })
    if (verificationCodeRequest.loading || !country || !phoneNumber) return undefined
    codeValidationRequest.reset()
    await verificationCodeRequest.requestVerificationId({country, fullName, phoneNumber})
    return undefined
  }

  const reset = () => {
    logger.logEvent(AnalyticsEvent.Login_SMS_Reset, {context})
    verificationCodeRequest.reset()
    codeValidationRequest.reset()
    setVerificationInput(noInput)
    setNameError('')
  }

  return {
    codeValidationRequest,
    handlePhoneNumberSubmit,
    handleResend,
    handleVerificationCodeSubmit,
    reset,
    verificationCodeRequest,
    verificationFormErrors: {fullName: nameError, phoneNumber: verificationCodeRequest.error},
    verificationInput,
  }
}
