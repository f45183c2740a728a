/*
 * Takes a phone number, requests an SMS code for it and hands the number, country and verification
 * id to the parent. The country starts with the user's default and can be changed in the input. If
 * the store already holds a number, it is shown above in a read-only field, and the label asks for
 * a new one instead. Request state and error text come from the request hook; the parent hears of
 * successful requests only.
 */
import {useState} from 'react'
import {StyleSheet} from 'react-native'
import {useSelector} from 'react-redux'
import {selectAuthPhoneNumber} from '@/model/auth/authSelectors'
import {splitPhoneNumber} from '@/model/auth/phoneVerification/number/phoneNumbers'
import type {VerificationAdapter} from '@/model/auth/phoneVerification/VerificationAdapter'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {DismissKeyboard} from '@/ui/keyboard/DismissKeyboard'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {PhoneNumberInput} from './number/PhoneNumberInput'
import {useDefaultSupportedCountryCode} from './number/useDefaultSupportedCountryCode'
import {ReCaptchaCallout} from './ReCaptchaCallout'
import {usePhoneNumberConfirmationCodeRequest} from './usePhoneNumberConfirmationCodeRequest'
import type {SentCode} from './VerificationContext'

type PhoneNumberVerificationRequestContentProps = {
  context: string
  /**
   * Called with a non-empty verification id, together with the number and country it was requested
   * for.
   */
  onSuccess: (sentCode: SentCode) => void
  verificationAdapter: VerificationAdapter
}

/** Form for adding or changing a signed-in user's phone number. Sends an SMS code. */
export function PhoneNumberVerificationRequestContent({
  context,
  onSuccess,
  verificationAdapter,
}: PhoneNumberVerificationRequestContentProps) {
  const {t} = useTranslation()
  const defaultCountry = useDefaultSupportedCountryCode()
  // The default is just the initial value: if it changes later, the selected country stays.
  const [country, setCountry] = useState(defaultCountry)
  const [phoneNumber, setPhoneNumber] = useState('')
  // An empty `nationalNumber` means that there is no number to show, which hides the read-only
  // field and picks the label for a first number.
  const current = splitPhoneNumber(useSelector(selectAuthPhoneNumber))
  const {error, loading, requestVerificationId, reset} = usePhoneNumberConfirmationCodeRequest({
    context,
    verificationAdapter,
  })

  const submit = async () => {
    // The keyboard's submit key calls this too, so the busy state of the button alone wouldn't
    // prevent a second SMS.
    if (loading) return
    const verificationId = await requestVerificationId({country, phoneNumber})
    // Without an id the form stays open and the input shows the hook's error. `country` and
    // `phoneNumber` are the values from the time of submitting, so they match the request even if
    // the user has changed the selection since.
    if (verificationId) onSuccess({country, phoneNumber, verificationId})
  }

  return (
    <DismissKeyboard style={styles.content}>
      {current.nationalNumber !== '' && (
        <>
          <ZorviTypography variant="body1-medium">
            {t('phoneVerification:currentPhoneNumberLabel')}
          </ZorviTypography>
          <PhoneNumberInput
            editable={false}
            hideFlagSelector
            selectedCountry={current.country}
            value={current.nationalNumber}
          />
        </>
      )}
      <ZorviTypography variant="body1-medium">
        {t(
          current.nationalNumber
            ? 'phoneVerification:newPhoneNumberLabel'
            : 'phoneVerification:requestNumberInputLabel',
        )}
      </ZorviTypography>
      <PhoneNumberInput
        editable={!loading}
        error={error}
        onChangeText={(_, digits) => setPhoneNumber(digits)}
        onSubmitEditing={submit}
        selectedCountry={country}
        setSelectedCountry={code => {
          setCountry(code)
          // Clears the error of the previous number.
          reset()
        }}
        testID={TestId.PhoneVerification_PhoneInput}
        value={phoneNumber}
      />
      <NewZorviButton
        busy={loading}
        label={t('phoneVerification:requestCta')}
        onPress={submit}
        size="large"
        testID={TestId.PhoneVerification_PhoneSubmit}
      />
      <ReCaptchaCallout />
    </DismissKeyboard>
  )
}

const styles = StyleSheet.create({content: {gap: StyleConstants.SPACING}})
