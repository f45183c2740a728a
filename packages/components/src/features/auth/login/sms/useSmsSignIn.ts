import {useEffect, useRef, useState} from 'react'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {getErrorDetails} from '@/model/auth/phoneVerification/getErrorDetails'
import type {VerificationResult} from '@/model/auth/phoneVerification/VerificationAdapter'
import {ensureUserSettings} from '@/model/auth/settings/ensureUserSettings'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useUpdateUserSettingsMutation} from '../../phoneVerification/useUpdateUserSettingsMutation'
import {useLoginScreenState} from '../email/useLoginScreenState'
import type {AuthForm, State} from '../loginFormState'
import {PhoneAuthVerificationAdapter} from './PhoneAuthVerificationAdapter'
import {useAutoVerification} from './useAutoVerification'
import {type SmsInput, useSmsAuthHandlers} from './useSmsAuthHandlers'

type SmsSignIn = {input: SmsInput; verificationResult: VerificationResult}

type SmsSignInOptions = {
  context: string
  isLoggingIn: boolean
  /** Whether the phone number or code form is open. */
  isOpen: boolean
  onSuccess: () => void
  setAuthMethod: (form: AuthForm) => void
  setState: (state: State) => void
}

/** Signs in by SMS, then creates the user's settings record. If that fails, it can be retried. */
export const useSmsSignIn = ({
  context,
  isLoggingIn,
  isOpen,
  onSuccess,
  ...form
}: SmsSignInOptions) => {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const config = useZorviConfig()
  const [verificationAdapter] = useState(() => new PhoneAuthVerificationAdapter(config))
  const [isCreatingSettings, setIsCreatingSettings] = useState(false)
  const [unfinished, setUnfinished] = useState<SmsSignIn | null>(null)
  const isFinishing = useRef(false)
  const {mutate: updateUserSettings} = useUpdateUserSettingsMutation()
  // A separate instance, so that an SMS sign-in doesn't change the state of the email form.
  const {onSuccessfulSmsLogin} = useLoginScreenState({context})

  const finish = async (signIn: SmsSignIn) => {
    const {isNewUser, user} = signIn.verificationResult
    // The user may already be signed in when the response to a code arrives.
    if (isFinishing.current) return
    isFinishing.current = true
    setIsCreatingSettings(true)
    try {
      const {fullName} = signIn.input
      await dispatch(ensureUserSettings({fullName, isNewUser, userId: user.uid}))
    } catch (error) {
      const {errorCode, message: errorMessage} = getErrorDetails(error)
      logger.logEvent(AnalyticsEvent.LOGIN_ERROR, {
        context,
        error: 'failed-to-create-user-settings',
        errorCode,
        errorMessage,
        isNewUser,
        uid: user.uid,
      })
      isFinishing.current = false
      setIsCreatingSettings(false)
      setUnfinished(signIn)
      return
    }
    onSuccessfulSmsLogin({isLoggingIn, userId: user.uid})
    onSuccess()
  }

  const handlers = useSmsAuthHandlers({
    ...form,
    isLoggingIn,
    onSuccess: finish,
    verificationAdapter,
  })
  const {codeValidationRequest, verificationCodeRequest, verificationInput} = handlers
  const isRequested = isOpen && verificationInput.phoneNumber !== ''
  useEffect(() => {
    verificationAdapter.setAutoSignIn(isRequested)
    return () => verificationAdapter.setAutoSignIn(false)
  }, [isRequested, verificationAdapter])
  const isBusy = verificationCodeRequest.loading || codeValidationRequest.loading
  const isAnswered = isCreatingSettings || unfinished !== null
  useAutoVerification({
    isWaiting: isRequested && !isBusy && !isAnswered,
    onVerified: user => {
      // If the number was verified without an SMS, the phone number form is still open.
      form.setAuthMethod('code')
      logger.logEvent(AnalyticsEvent.PhoneVerification_UserAutoVerified, {
        context,
        country: verificationInput.country,
      })
      updateUserSettings({phoneNumber: user.phoneNumber ?? '', type: 'userSettings'})
      void finish({input: verificationInput, verificationResult: {isNewUser: false, user}})
    },
    phoneNumber: verificationInput.phoneNumber,
  })

  return {
    ...handlers,
    clearUnfinished: () => setUnfinished(null),
    isCreatingSettings,
    /** Defined if the user is signed in, but creating their settings record has failed. */
    retrySettings: unfinished ? () => finish(unfinished) : undefined,
  }
}
