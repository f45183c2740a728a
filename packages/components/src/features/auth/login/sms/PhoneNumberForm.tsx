import {useEffect, useRef, useState} from 'react'
import {Platform, StyleSheet, type TextInputInstance, View} from 'react-native'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {PhoneNumberInput} from '../../phoneVerification/number/PhoneNumberInput'
import {useDefaultSupportedCountryCode} from '../../phoneVerification/number/useDefaultSupportedCountryCode'
import type {AuthMode} from '../loginFormState'
import {checkFullName} from './checkFullName'
import type {PhoneNumberValues} from './useSmsAuthHandlers'

type PhoneNumberFormProps = {
  error: {fullName: string; phoneNumber: string}
  initialValue: {
    country: string
    fullName: string
    phoneNumber: {masked: string; unmasked: string}
  }
  loading: boolean
  /** Clears the error of the previous number. */
  onCountryChange: () => void
  onSubmit: (values: PhoneNumberValues) => void
  variant: AuthMode
}

export function PhoneNumberForm({
  error,
  initialValue,
  loading,
  onCountryChange,
  onSubmit,
  variant,
}: PhoneNumberFormProps) {
  const {t} = useTranslation()
  const defaultCountry = useDefaultSupportedCountryCode()
  const [fullName, setFullName] = useState(initialValue.fullName)
  const [phoneNumber, setPhoneNumber] = useState(initialValue.phoneNumber)
  const [country, setCountry] = useState(initialValue.country || defaultCountry)

  const nameField = useRef<TextInputInstance>(null)
  const numberField = useRef<TextInputInstance>(null)
  useEffect(() => {
    if (error.phoneNumber) numberField.current?.focus()
  }, [error.phoneNumber])

  const submit = () => {
    if (variant === 'registration' && checkFullName(fullName)) nameField.current?.focus()
    onSubmit({
      country,
      formattedPhoneNumber: phoneNumber.masked,
      fullName: variant === 'registration' ? fullName : '',
      phoneNumber: phoneNumber.unmasked,
    })
  }

  return (
    <View style={styles.form}>
      {variant === 'registration' && (
        <NewZorviTextInput
          autoCapitalize="words"
          autoComplete="name"
          editable={!loading}
          error={error.fullName}
          label={t('userProfile:fullName')}
          onChangeText={setFullName}
          onSubmitEditing={submit}
          ref={nameField}
          returnKeyType="done"
          {...keepFocus}
          testID={TestId.Registration_NameField}
          textContentType="name"
          value={fullName}
        />
      )}
      <View style={styles.field}>
        <ZorviTypography
          allowFontScaling={false}
          color={NewPalette.grey[990]}
          variant="body1-medium"
        >
          {t('shared:phoneNumberInputLabel')}
        </ZorviTypography>
        <PhoneNumberInput
          editable={!loading}
          error={error.phoneNumber}
          onChangeText={(masked, unmasked) => setPhoneNumber({masked, unmasked})}
          onSubmitEditing={submit}
          ref={numberField}
          selectedCountry={country}
          setSelectedCountry={code => {
            setCountry(code)
            onCountryChange()
          }}
          testID={TestId.Login_PhoneNumberInput}
          value={phoneNumber.unmasked}
        />
        <ZorviTypography color={NewPalette.grey[500]} variant="body2-regular">
          {t('login:notShared')}
        </ZorviTypography>
      </View>
      <NewZorviButton
        busy={loading}
        disabled={loading}
        label={t('shared:continue')}
        onPress={submit}
        size="large"
        testID={TestId.Login_PhoneNumberContinueButton}
      />
    </View>
  )
}

// Keeps the focus after submitting, so that the user can correct the name.
const keepFocus: object = Platform.select({
  default: {submitBehavior: 'submit'},
  web: {blurOnSubmit: false},
})

const styles = StyleSheet.create({
  field: {gap: StyleConstants.SPACING / 2},
  form: {alignSelf: 'stretch', gap: StyleConstants.SPACING},
})
