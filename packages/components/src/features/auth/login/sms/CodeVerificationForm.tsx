import {useEffect, useEffectEvent, useRef, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useTranslation} from '@/translations/useTranslation'
import {liveRegion} from '@/ui/announcements/liveRegion'
import {Spinner} from '@/ui/buttons/Spinner'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {balancedLines} from '@/ui/text/balancedLines'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {CodeHelp} from '../../phoneVerification/code/CodeHelp'
import {DigitCodeInput} from '../../phoneVerification/code/DigitCodeInput'
import {useDigitCodeInput} from '../../phoneVerification/code/useDigitCodeInput'
import type {CodeError} from '../../phoneVerification/usePhoneNumberCodeValidationRequest'

type CodeVerificationFormProps = {
  error: CodeError | null
  formattedPhoneNumber: string
  isResending: boolean
  loading: boolean
  onResend: () => void
  onSubmit: (values: {code: string}) => void
  /** Error from requesting another code, or ''. */
  resendError: string
}

/** Submits the code automatically when it is complete. */
export function CodeVerificationForm({
  error,
  formattedPhoneNumber,
  isResending,
  loading,
  onResend,
  onSubmit,
  resendError,
}: CodeVerificationFormProps) {
  const {t} = useTranslation()
  const {digits, isFilled, reset, setDigits, value} = useDigitCodeInput()
  const lastCode = useRef('')
  const [wasResending, setWasResending] = useState(isResending)
  if (isResending !== wasResending) {
    setWasResending(isResending)
    if (isResending) reset()
  }

  const submit = useEffectEvent(onSubmit)
  useEffect(() => {
    // Submits the same digits again if the user has entered them again.
    if (!isFilled) lastCode.current = ''
    if (!isFilled || loading || value === lastCode.current) return
    lastCode.current = value
    submit({code: value})
  }, [isFilled, loading, value])

  return (
    <View style={styles.form} testID={TestId.Login_SmsCodeVerificationForm}>
      <ZorviTypography style={balancedLines} textBreakStrategy="balanced" variant="body1-medium">
        {t('phoneVerification:codeNumberInputLabelWithPhoneNumber', {
          phoneNumber: formattedPhoneNumber,
        })}
      </ZorviTypography>
      <DigitCodeInput
        // Remounts the boxes, so that a new code starts in the first one.
        key={String(isResending)}
        autoFocus
        digits={digits}
        editable={!loading}
        error={error !== null}
        setDigits={setDigits}
        testIDPrefix={TestId.Login_PhoneNumberVerificationCodeInput}
      />
      <View {...liveRegion} style={styles.help}>
        {loading ? (
          <Spinner />
        ) : (
          <CodeHelp
            error={error ?? (resendError ? {isUnknown: false, message: resendError} : null)}
            onPress={onResend}
            testID={TestId.Login_ResendSmsCodeButton}
            unknownErrorKey="phoneVerification:codeErrorUnknown"
          />
        )}
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  form: {alignSelf: 'stretch', gap: StyleConstants.SPACING},
  // Keeps the height when the spinner replaces the text.
  help: {justifyContent: 'center', minHeight: 40},
})
