import Eye from 'lucide-react-native/icons/eye'
import EyeOff from 'lucide-react-native/icons/eye-off'
import KeyRound from 'lucide-react-native/icons/key-round'
import {useState} from 'react'
import {useTranslation} from '@/translations/useTranslation'
import {ChoicePressable} from '@/ui/choices/ChoicePressable'
import {NewZorviTextInput, type NewZorviTextInputProps} from '@/ui/inputs/NewZorviTextInput'
import {NewPalette} from '@/ui/look/palette'

type PasswordTextInputProps = NewZorviTextInputProps & {
  /** Lets password managers suggest a new password instead of filling in the stored one. */
  newPassword?: boolean
}

export function PasswordTextInput({
  label,
  newPassword = false,
  ...inputProps
}: PasswordTextInputProps) {
  const {t} = useTranslation()
  const [isHidden, setIsHidden] = useState(true)
  const EyeIcon = isHidden ? Eye : EyeOff
  return (
    <NewZorviTextInput
      LeftIcon={KeyRound}
      RightComponent={
        <ChoicePressable
          accessibilityLabel={t('login:showPassword')}
          hitSlop={12}
          isChosen={!isHidden}
          onPress={() => setIsHidden(!isHidden)}
          role="switch"
        >
          <EyeIcon color={NewPalette.grey[950]} size={20} />
        </ChoicePressable>
      }
      autoCapitalize="none"
      autoComplete={newPassword ? 'new-password' : 'current-password'}
      label={label ?? t('shared:password')}
      returnKeyType="next"
      secureTextEntry={isHidden}
      testID="password-field"
      textContentType={newPassword ? 'newPassword' : 'password'}
      {...inputProps}
    />
  )
}
