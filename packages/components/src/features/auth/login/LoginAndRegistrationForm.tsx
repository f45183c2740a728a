import {useEffect, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {UserInitiatedSignOutAction} from '@/model/auth/authActions'
import {selectActiveUserId, selectInitialUserInfo} from '@/model/auth/authSelectors'
import {ensureUserSettings} from '@/model/auth/settings/ensureUserSettings'
import {CombineFirstAndLastName} from '@/model/members/nameHelpers'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {BackButton} from '@/ui/layout/header/BackButton'
import {StyleConstants} from '@/ui/look/styleConstants'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {useHardwareBack} from '@/ui/overlays/useHardwareBack'
import {TestId} from '@/ui/testIds/TestId'
import type {SocialAuthResult} from '../social/SocialAuthContext'
import {AuthModeSwitcher} from './AuthModeSwitcher'
import {LoginForm} from './email/LoginForm'
import {LoginState, resolveLoginScreenStep} from './email/loginState'
import {useLoginScreenState} from './email/useLoginScreenState'
import {LoginFormFrame} from './LoginFormFrame'
import {type AuthMode, isFlowContext, resolveInitialStateAndForm, State} from './loginFormState'
import {type LoginEvent, LoginHeader} from './LoginHeader'
import {OtherLoginOptionsSwitcher} from './OtherLoginOptionsSwitcher'
import {SignInOptions} from './SignInOptions'
import {PhoneNumberForm} from './sms/PhoneNumberForm'
import {SmsCodeForm} from './sms/SmsCodeForm'
import {useSmsSignIn} from './sms/useSmsSignIn'
import {TOSCallout} from './TOSCallout'
import {useSignInButtonHandlers} from './useSignInButtonHandlers'
import {useSignInCompletion} from './useSignInCompletion'
import {useSocialAuth} from './useSocialAuth'

type LoginAndRegistrationFormProps = {
  alignCenter?: boolean
  /** The screen or flow that contains the form. Selects the header, and is added to analytics events. */
  context: string
  event?: LoginEvent
  /** Changing it resets the form. */
  mode: AuthMode
  /** Called when the user is signed in and their settings have loaded. */
  onComplete: (userId: string) => void
}

/** Form to sign in or register with all methods. */
export function LoginAndRegistrationForm({
  alignCenter = true,
  context,
  event,
  mode: firstMode,
  onComplete,
}: LoginAndRegistrationFormProps) {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()
  const {isAppleAuthSupported} = useSocialAuth()
  const {email: initialEmail = '', firstName, lastName} = useSelector(selectInitialUserInfo)

  const [mode, setMode] = useState(firstMode)
  const [lastFirstMode, setLastFirstMode] = useState(firstMode)
  const [authForm, setAuthForm] = useState(resolveInitialStateAndForm().authForm)
  const [state, setState] = useState(resolveInitialStateAndForm().state)

  const isLoggingIn = mode === 'login'
  const isSignedIn = useSelector(selectActiveUserId) !== ''
  const isFlow = isFlowContext(context)

  const sms = useSmsSignIn({
    context,
    isLoggingIn,
    isOpen: authForm === 'code' || authForm === 'phone-number',
    onSuccess: () => setState(State.AUTH_SUCCESS),
    setAuthMethod: setAuthForm,
    setState,
  })
  const {verificationInput} = sms

  const resetToMode = (nextMode: AuthMode) => {
    const initial = resolveInitialStateAndForm()
    setMode(nextMode)
    setAuthForm(initial.authForm)
    setState(initial.state)
    sms.clearUnfinished()
  }
  if (firstMode !== lastFirstMode) {
    setLastFirstMode(firstMode)
    resetToMode(firstMode)
  }

  const emailLogin = useLoginScreenState({context, onSuccess: () => setState(State.AUTH_SUCCESS)})

  const finishSocialSignIn = async ({isNewUser, user}: SocialAuthResult) => {
    const {displayName: fullName, email, uid: userId} = user
    if (userId) await dispatch(ensureUserSettings({email, fullName, isNewUser, userId}))
    // The user's groups may belong to another account with a different email address or none.
    if (isLoggingIn && isNewUser) {
      showSnackbar({
        autoDismissTimeoutMs: 15_000,
        header: t('login:oauthWarningDialogTitle'),
        position: 'top',
        text: t('login:oauthWarningDialogBody'),
      })
    }
    setState(State.AUTH_SUCCESS)
  }
  const options = useSignInButtonHandlers({
    context,
    isRegistration: !isLoggingIn,
    onSocialCredentialsReceived: finishSocialSignIn,
    setAuthMethod: setAuthForm,
    setState,
  })

  const isComplete = useSignInCompletion({
    hasSucceeded: state === State.AUTH_SUCCESS,
    onComplete: userId => {
      setState(State.IDLE)
      onComplete(userId)
    },
  })

  useEffect(() => {
    logger.logEvent(AnalyticsEvent.Login_AuthFormViewed, {authForm, context, isLoggingIn})
    if (isLoggingIn || authForm !== 'phone-number') return
    logger.logEvent(AnalyticsEvent.LOGIN_START, {
      authProvider: 'sms',
      context,
      isRegistration: true,
    })
  }, [authForm, context, isLoggingIn, logger])

  const toggleMode = () => {
    const nextMode = isLoggingIn ? 'registration' : 'login'
    const next = resolveInitialStateAndForm()
    resetToMode(nextMode)
    logger.logEvent(AnalyticsEvent.Login_Mode_Toggled, {
      context,
      currentAuthForm: authForm,
      currentAuthMode: mode,
      currentAuthState: state,
      isLoggingIn,
      nextAuthForm: next.authForm,
      nextAuthMode: nextMode,
      nextAuthState: next.state,
      wasLoggingIn: isLoggingIn,
    })
    if (isLoggingIn) {
      sms.verificationCodeRequest.reset()
      emailLogin.onReset()
    } else sms.reset()
  }

  const handleBackPress = () => {
    // Users can cancel while their data is loading.
    if (isSignedIn) dispatch(UserInitiatedSignOutAction())
    else if (authForm === 'code') {
      sms.codeValidationRequest.reset()
      sms.clearUnfinished()
      setAuthForm('phone-number')
    } else if (authForm === 'email' && resolveLoginScreenStep(emailLogin.state) !== 'enter-email')
      emailLogin.onReset()
    else {
      if (authForm) sms.reset()
      if (authForm === 'email') emailLogin.onReset()
      setState(State.IDLE)
      setAuthForm(authForm ? null : 'phone-number')
    }
  }

  const showOptions = () => {
    // Otherwise, a code request that is still running would open the code form.
    sms.verificationCodeRequest.reset()
    setState(State.IDLE)
    setAuthForm(null)
  }

  const renderForm = () => {
    switch (authForm) {
      case 'code':
        return <SmsCodeForm sms={sms} />
      case 'email':
        return (
          <LoginForm
            context={context}
            initialEmail={initialEmail}
            onSubmitEmail={emailLogin.onSubmitEmail}
            onSubmitEmailPassword={emailLogin.onSubmitEmailPassword}
            // Doesn't show the email field again before the parent closes the form.
            state={isComplete ? LoginState.SUCCESS : emailLogin.state}
          />
        )
      case 'phone-number':
        return (
          <PhoneNumberForm
            error={sms.verificationFormErrors}
            initialValue={{
              country: verificationInput.country,
              fullName: verificationInput.fullName || CombineFirstAndLastName(firstName, lastName),
              phoneNumber: {
                masked: verificationInput.maskedPhoneNumber,
                unmasked: verificationInput.phoneNumber,
              },
            }}
            loading={sms.verificationCodeRequest.loading}
            onCountryChange={sms.verificationCodeRequest.reset}
            onSubmit={sms.handlePhoneNumberSubmit}
            variant={mode}
          />
        )
      default:
        return (
          <SignInOptions
            context={context}
            isLoggingIn={isLoggingIn}
            onApplePress={options.onAppleButtonPress}
            onEmailPress={options.onEmailPress}
            onGooglePress={options.onGoogleButtonPress}
            onPhoneNumberPress={options.onPhoneNumberPress}
            showAppleAuth={isAppleAuthSupported()}
            state={isComplete ? State.AUTH_SUCCESS : state}
          />
        )
    }
  }

  const hasPreviousStep = authForm === 'code' || authForm === 'email' || (isLoggingIn && !authForm)
  // While loading their data, signed-in users can only cancel. In a flow, the modal has its own close button.
  const canGoBack = hasPreviousStep && !(isSignedIn && (isComplete || isFlow))
  const backButton = canGoBack && (
    <BackButton onPress={handleBackPress} testID={TestId.Login_Back} />
  )
  // On the login screen, Android's back button closes the app. Elsewhere it does the same as the back arrow.
  useHardwareBack(canGoBack && context !== 'welcome', handleBackPress)
  const showsSwitchers = !isSignedIn && authForm !== 'code'

  return (
    <LoginFormFrame
      alignCenter={alignCenter}
      floatingBackButton={!isFlow && backButton}
      isUnderHeader={isFlow}
    >
      <LoginHeader
        backButton={backButton}
        context={context}
        event={event}
        isVerifyingNumber={authForm === 'code'}
      />
      {renderForm()}
      {showsSwitchers && (
        <View style={[styles.switchers, alignCenter && styles.centredSwitchers]}>
          {isLoggingIn && authForm === 'phone-number' && (
            <OtherLoginOptionsSwitcher onPress={showOptions} />
          )}
          <AuthModeSwitcher isLoggingIn={isLoggingIn} onToggleMode={toggleMode} />
        </View>
      )}
      <TOSCallout
        alignCenter={alignCenter}
        isLoggingIn={isLoggingIn}
        variant={authForm === 'code' || authForm === 'phone-number' ? 'with-recaptcha' : 'standard'}
      />
    </LoginFormFrame>
  )
}

const styles = StyleSheet.create({
  centredSwitchers: {alignItems: 'center'},
  switchers: {alignItems: 'flex-start', gap: StyleConstants.SPACING * 1.5},
})
