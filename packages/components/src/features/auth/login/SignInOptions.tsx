import {Image, StyleSheet, View} from 'react-native'
import googleImage from '@/assets/google.png'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {Spinner} from '@/ui/buttons/Spinner'
import {MaterialIcon} from '@/ui/icons/MaterialIcon'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {FormError} from './FormError'
import {State} from './loginFormState'

type SignInOptionsProps = {
  context: string
  /** Signs in to an existing account, instead of registering. */
  isLoggingIn: boolean
  onApplePress: () => void
  onEmailPress: () => void
  onGooglePress: () => void
  onPhoneNumberPress: () => void
  showAppleAuth: boolean
  state: State
}

const AppleIcon = ({color}: {color?: string}) => (
  <MaterialIcon color={color} name="apple" size={24} />
)
const GoogleIcon = () => <Image source={googleImage} style={styles.google} />

/** A button for each sign-in method. */
export function SignInOptions({
  context,
  isLoggingIn,
  onApplePress,
  onEmailPress,
  onGooglePress,
  onPhoneNumberPress,
  showAppleAuth,
  state,
}: SignInOptionsProps) {
  const {t} = useTranslation()
  const isBusy = state === State.AUTH_STARTED || state === State.AUTH_SUCCESS
  const option = {
    color: NewPalette.grey[990],
    disabled: isBusy,
    mode: 'outlined',
    size: 'large',
  } as const

  return (
    <View style={styles.options}>
      {isBusy && <Spinner size={40} />}
      {state === State.SOCIAL_AUTH_ERROR && <FormError textKey="login:errorDuringLogin" />}
      {isLoggingIn && (
        <NewZorviButton
          disabled={isBusy}
          label={t('login:signInWithPhone')}
          onPress={onPhoneNumberPress}
          size="large"
          testID={`${TestId.Login_ContinueWithPhoneNumber}-${context}`}
        />
      )}
      <NewZorviButton
        {...option}
        label={t(isLoggingIn ? 'login:signInWithEmail' : 'login:signUpWithEmail')}
        onPress={onEmailPress}
        testID={`${TestId.Login_ContinueWithEmail}-${context}`}
      />
      {showAppleAuth && (
        <NewZorviButton
          {...option}
          IconLeft={AppleIcon}
          label={t(isLoggingIn ? 'login:signInWithApple' : 'login:signUpWithApple')}
          onPress={onApplePress}
          testID={`${TestId.Login_ContinueWithApple}-${context}`}
        />
      )}
      <NewZorviButton
        {...option}
        IconLeft={GoogleIcon}
        label={t(isLoggingIn ? 'login:signInWithGoogle' : 'login:signUpWithGoogle')}
        onPress={onGooglePress}
        testID={`${TestId.Login_ContinueWithGoogle}-${context}`}
      />
    </View>
  )
}

const styles = StyleSheet.create({
  google: {height: 21, width: 20},
  options: {alignSelf: 'stretch', gap: StyleConstants.SPACING},
})
