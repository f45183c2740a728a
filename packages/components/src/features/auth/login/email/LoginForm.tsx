import {useEffect, useId, useRef, useState} from 'react'
import {Keyboard, StyleSheet, type TextInputInstance, View} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import type {TextKey} from '@/translations/textKeys'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {Spinner} from '@/ui/buttons/Spinner'
import {invalidFieldProps} from '@/ui/inputs/invalidFieldProps'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {FormError} from '../FormError'
import {EmailTextInput} from './EmailTextInput'
import {LoginState, resolveLoginScreenStep} from './loginState'
import {PasswordTextInput} from './PasswordTextInput'
import {ResetPassword} from './ResetPassword'

type LoginFormProps = {
  context: string
  initialEmail: string
  onSubmitEmail: (email: string) => void
  onSubmitEmailPassword: (email: string, password: string) => void
  state: LoginState
}

const errorKeys: Partial<Record<LoginState, TextKey>> = {
  [LoginState.EMAIL_ERROR]: 'login:pleaseDoubleCheck',
  [LoginState.ERROR_DISABLED]: 'shared:genericErrorTryAgainLater',
  [LoginState.ERROR_NETWORK]: 'login:errorCannotConnect',
  [LoginState.ERROR_OTHER]: 'login:noMatchingEmail',
  [LoginState.ERROR_USE_APPLE]: 'login:useApple',
  [LoginState.ERROR_USE_GOOGLE]: 'login:useGoogle',
  [LoginState.PASSWORD_ERROR]: 'login:emailAndPwNotMatched',
  [LoginState.PASSWORD_MISSING]: 'login:pwMissing',
  [LoginState.PASSWORD_TOO_MANY_ATTEMPTS]: 'login:tooManyAttempts',
}

/** States in which the email field is marked as invalid. */
const emailErrorStates = new Set<LoginState>([
  LoginState.EMAIL_ERROR,
  LoginState.ERROR_NETWORK,
  LoginState.ERROR_OTHER,
])

export function LoginForm({
  context,
  initialEmail,
  onSubmitEmail,
  onSubmitEmailPassword,
  state,
}: LoginFormProps) {
  const logger = useLoggingService()
  const {t} = useTranslation()
  const [email, setEmail] = useState(initialEmail)
  const [password, setPassword] = useState('')
  const [lastInitialEmail, setLastInitialEmail] = useState(initialEmail)
  if (initialEmail !== lastInitialEmail) {
    setLastInitialEmail(initialEmail)
    if (initialEmail) setEmail(initialEmail)
  }
  const errorId = useId()
  const errorKey = errorKeys[state]
  const invalidField = useRef<TextInputInstance>(null)
  useEffect(() => {
    if (errorKey) invalidField.current?.focus()
  }, [errorKey])

  const submitEmail = () => {
    Keyboard.dismiss()
    const trimmed = email.trim()
    setEmail(trimmed)
    onSubmitEmail(trimmed)
  }

  const submitPassword = () => {
    logger.logEvent(AnalyticsEvent.LOGIN_SUBMIT, {authProvider: 'email', context})
    Keyboard.dismiss()
    setPassword(password.trim())
    onSubmitEmailPassword(email, password)
  }

  switch (resolveLoginScreenStep(state)) {
    case 'enter-email':
      return (
        <View style={styles.form}>
          <View style={styles.field}>
            <EmailTextInput
              editable={state !== LoginState.EMAIL_SUBMITTED}
              error={emailErrorStates.has(state)}
              onChangeText={setEmail}
              onSubmitEditing={submitEmail}
              ref={invalidField}
              testID={TestId.Login_EmailInput}
              value={email}
              {...(errorKey && invalidFieldProps(t(errorKey), errorId))}
            />
            <FormError id={errorId} textKey={errorKey} />
          </View>
          <NewZorviButton
            busy={state === LoginState.EMAIL_SUBMITTED}
            label={t('shared:continue')}
            onPress={submitEmail}
            size="large"
            testID={TestId.Login_Next}
          />
        </View>
      )
    case 'enter-password':
      return (
        <View style={styles.form}>
          <ZorviTypography align="center" variant="title2-bold">
            {t('login:enterPwFor', {email})}
          </ZorviTypography>
          <View style={styles.field}>
            <PasswordTextInput
              autoFocus
              editable={state !== LoginState.PASSWORD_SUBMITTED}
              error={errorKey !== undefined}
              onChangeText={setPassword}
              onSubmitEditing={submitPassword}
              ref={invalidField}
              returnKeyType="done"
              testID={TestId.Login_PasswordInput}
              value={password}
              {...(errorKey && invalidFieldProps(t(errorKey), errorId))}
            />
            <FormError id={errorId} textKey={errorKey} />
          </View>
          <NewZorviButton
            busy={state === LoginState.PASSWORD_SUBMITTED}
            label={t('login:title')}
            onPress={submitPassword}
            size="large"
            testID={TestId.Login_LoginButton}
          />
          <ResetPassword email={email} />
        </View>
      )
    case 'success':
      return (
        <View style={styles.success}>
          <Spinner size="large" />
          <ZorviTypography aria-live="polite">{t('emailVerification:loading')}</ZorviTypography>
        </View>
      )
    default:
      return null
  }
}

const styles = StyleSheet.create({
  field: {gap: StyleConstants.SPACING / 2},
  form: {alignSelf: 'stretch', gap: StyleConstants.SPACING},
  success: {alignItems: 'center', gap: StyleConstants.SPACING},
})
