import Mail from 'lucide-react-native/icons/mail'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviTextInput, type NewZorviTextInputProps} from '@/ui/inputs/NewZorviTextInput'

export function EmailTextInput({error, placeholder, ...inputProps}: NewZorviTextInputProps) {
  const {t} = useTranslation()
  return (
    <NewZorviTextInput
      LeftIcon={Mail}
      autoCapitalize="none"
      autoComplete="email"
      error={error}
      keyboardType="email-address"
      label={t('shared:email')}
      placeholder={error ? '' : placeholder}
      returnKeyType="next"
      testID="email-field"
      textContentType="emailAddress"
      {...inputProps}
    />
  )
}
