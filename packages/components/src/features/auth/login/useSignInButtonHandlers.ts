import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import type {SocialAuthResult} from '../social/SocialAuthContext'
import {type AuthForm, State} from './loginFormState'
import {useSocialAuth} from './useSocialAuth'

type SignInButtonOptions = {
  context: string
  isRegistration: boolean
  onSocialCredentialsReceived: (result: SocialAuthResult) => Promise<void>
  setAuthMethod: (form: AuthForm) => void
  setState: (state: State) => void
}

/** Handlers for the buttons of `SignInOptions`. */
export const useSignInButtonHandlers = ({
  context,
  isRegistration,
  onSocialCredentialsReceived,
  setAuthMethod,
  setState,
}: SignInButtonOptions) => {
  const logger = useLoggingService()
  const socialAuth = useSocialAuth()

  const openForm = (authForm: 'email' | 'phone-number', authProvider: string) => {
    logger.logEvent(AnalyticsEvent.LOGIN_START, {authProvider, context, isRegistration})
    setState(State.AUTH_STARTED)
    setAuthMethod(authForm)
  }

  const signInWith = async (
    authProvider: 'apple' | 'google',
    signIn: () => Promise<SocialAuthResult | null>,
  ) => {
    const properties = {authProvider, context, isRegistration}
    logger.logEvent(AnalyticsEvent.LOGIN_START, properties)
    setState(State.AUTH_STARTED)
    try {
      const result = await signIn()
      if (!result) {
        logger.logEvent(AnalyticsEvent.LOGIN_CANCEL, properties)
        setState(State.IDLE)
        return
      }
      const success = {
        ...properties,
        isRegistration: result.isNewUser,
        userId: result.user.uid,
      }
      logger.logEvent(AnalyticsEvent.LOGIN_SUCCESS, success)
      await onSocialCredentialsReceived(result)
      // Logged again after analytics has identified the user.
      setTimeout(() => logger.logEvent(AnalyticsEvent.LOGIN_SUCCESS, success), 1000)
    } catch (error) {
      setState(State.SOCIAL_AUTH_ERROR)
      logger.logEvent(AnalyticsEvent.LOGIN_ERROR, properties)
      logger.logError(error, `${authProvider} login error`)
    }
  }

  return {
    onAppleButtonPress: () => signInWith('apple', socialAuth.signInWithApple),
    onEmailPress: () => openForm('email', 'email'),
    onGoogleButtonPress: () => signInWith('google', socialAuth.signInWithGoogle),
    onPhoneNumberPress: () => openForm('phone-number', 'sms'),
  }
}
