/*
 * Shows the form for an SMS code, submits it, and offers a new code or the support chat. A filled
 * set of boxes submits itself through an effect, and the button calls the same submit function.
 * The current verification id lives in state, so that a resent code can replace the one the parent
 * passed in. Checking and resending use separate request hooks, whose errors are merged into the
 * single one shown below the boxes. A successful check updates the auth data in the store before
 * the parent is told.
 */
import {type ReactNode, useEffect, useEffectEvent, useRef, useState} from 'react'
import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {UpdateAuthProvider} from '@/model/auth/authActions'
import {
  autoVerifiedId,
  type VerificationAdapter,
} from '@/model/auth/phoneVerification/VerificationAdapter'
import {pickAuthProvider} from '@/model/auth/pickAuthProvider'
import {useZorviSupportChat} from '@/model/chat/useZorviSupportChat'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {liveRegion} from '@/ui/announcements/liveRegion'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {CodeHelp} from './code/CodeHelp'
import {DigitCodeInput} from './code/DigitCodeInput'
import {useDigitCodeInput} from './code/useDigitCodeInput'
import {useDefaultSupportedCountryCode} from './number/useDefaultSupportedCountryCode'
import {ReCaptchaCallout} from './ReCaptchaCallout'
import {usePhoneNumberCodeValidationRequest} from './usePhoneNumberCodeValidationRequest'
import {usePhoneNumberConfirmationCodeRequest} from './usePhoneNumberConfirmationCodeRequest'

type CodeContentProps = {
  /** Replaces the default label. */
  FieldLabel?: ReactNode
  autoFocus?: boolean
  /**
   * Goes into the events and the check request. The resend request adds `-resend` to it, which
   * keeps the two apart.
   */
  context: string
  /** Country of the number; by default, the one for the user's language. */
  country?: string
  formStyles?: StyleProp<ViewStyle>
  /** Called without a verification id: the user has to enter the number again. */
  onInvalidVerificationId?: () => void
  onSuccess?: () => void
  /** Called after opening the support chat, so that the parent can close itself. */
  onSupportChat?: () => void
  /**
   * Used for requesting another code. If it is empty, pressing the help line for a new code sends
   * no request.
   */
  phoneNumber: string
  style?: StyleProp<ViewStyle>
  verificationAdapter: VerificationAdapter
  verificationId: string
}

/** Verifies the phone number of a signed-in user with an SMS code. */
export function PhoneNumberVerificationCodeContent({
  resetInitialState = false,
  ...contentProps
}: CodeContentProps & {
  /** Resets the form when the verification id changes. */
  resetInitialState?: boolean
}) {
  // A changed key remounts the form, which drops its digits and any resent id. With the constant
  // key, a later `verificationId` prop has no effect, since the form's state takes it over on
  // mount only.
  return (
    <CodeContent key={resetInitialState ? contentProps.verificationId : ''} {...contentProps} />
  )
}

function CodeContent({
  FieldLabel,
  autoFocus = false,
  context,
  country,
  formStyles,
  onInvalidVerificationId,
  onSuccess,
  onSupportChat,
  phoneNumber,
  style,
  verificationAdapter,
  verificationId: firstId,
}: CodeContentProps) {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const {t} = useTranslation()
  const {goToSupportChat} = useZorviSupportChat()
  const defaultCountry = useDefaultSupportedCountryCode()
  // An object rather than the bare id, so that each resend counts as a change and runs the
  // auto-verification effect, even if it returns the same id again.
  const [sent, setSent] = useState({verificationId: firstId})
  const {verificationId} = sent
  const {digits, isFilled, reset, setDigits, value} = useDigitCodeInput()
  // The code submitted last. The effect below compares the boxes with it, so that a rejected code
  // isn't sent again by itself.
  const lastCode = useRef('')

  const check = usePhoneNumberCodeValidationRequest({
    context,
    onSuccess: ({user}) => {
      // Dispatched before `onSuccess`, which may close the form, so that the store is updated
      // first. A missing email or number is stored as an empty string.
      dispatch(
        UpdateAuthProvider({
          authEmail: user.email ?? '',
          authPhoneNumber: user.phoneNumber ?? '',
          authProvider: pickAuthProvider(user.providerData),
        }),
      )
      onSuccess?.()
    },
    verificationAdapter,
  })
  const resend = usePhoneNumberConfirmationCodeRequest({
    context: `${context}-resend`,
    verificationAdapter,
  })
  // An error from requesting another code takes precedence: the user is waiting for that code.
  const error = resend.error ? {isUnknown: false, message: resend.error} : check.error

  const reportMissingId = useEffectEvent(() => {
    const message = 'user had no verification ID to validate'
    logger.logError(new Error('No verification Id'), message)
    onInvalidVerificationId?.()
  })
  useEffect(() => {
    if (!verificationId) reportMissingId()
  }, [verificationId])

  const submit = () => {
    // The button and two effects can all get here, but one check runs at a time.
    if (check.loading) return
    logger.logEvent(AnalyticsEvent.PhoneVerification_CodeSubmitted, {context, verificationId})
    // Example: 123456 is rejected, `check.loading` turns false and the effect runs again, but it
    // finds the same value and stops. Without this line it would submit the rejected code over and
    // over.
    lastCode.current = value
    // An old resend error takes precedence, so it would hide the result of this check.
    if (resend.error) resend.reset()
    void check.requestConfirmation({code: value, verificationId})
  }
  const submitComplete = useEffectEvent(submit)
  useEffect(() => {
    // Submits the same digits again if the user has entered them again.
    if (!isFilled) lastCode.current = ''
    else if (!check.loading && value !== lastCode.current) submitComplete()
  }, [check.loading, isFilled, value])
  // With `autoVerifiedId` the user has no code to type, so the form submits at once, even with
  // empty boxes.
  useEffect(() => {
    if (sent.verificationId === autoVerifiedId) submitComplete()
  }, [sent])

  const getHelp = async () => {
    // For an unknown error the help line refers to support instead of a new code, so a press opens
    // the chat.
    if (error?.isUnknown) {
      logger.logEvent(AnalyticsEvent.UserSettings_ZorviSupport, {context})
      goToSupportChat()
      reset()
      onSupportChat?.()
      return
    }
    logger.logEvent(AnalyticsEvent.PhoneVerification_CodeResent, {
      context,
      verificationIdLength: verificationId.length,
    })
    if (resend.loading || !phoneNumber) return
    // Emptying the boxes also makes the effect clear `lastCode`, so the next full code is
    // submitted even if it has the same digits.
    reset()
    const newId = await resend.requestVerificationId({
      country: country ?? defaultCountry,
      phoneNumber,
    })
    // Without a new id the previous one stays in use, and `resend.error` is shown.
    if (newId) setSent({verificationId: newId})
  }

  // Has to come after the hooks, which must run on each render. The effect above still reports the
  // missing id.
  if (!verificationId) return null
  return (
    <View style={[styles.content, style]}>
      <View style={[styles.form, formStyles]}>
        {FieldLabel ?? (
          <ZorviTypography variant="body1-medium">
            {t('phoneVerification:codeNumberInputLabel')}
          </ZorviTypography>
        )}
        <DigitCodeInput
          // Remounts the boxes, so that a new code starts in the first one.
          key={verificationId}
          autoFocus={autoFocus && verificationId !== autoVerifiedId}
          digits={digits}
          editable={!check.loading}
          error={check.error !== null}
          setDigits={setDigits}
          testIDPrefix={TestId.PhoneVerification_CodeInput}
        />
        <View {...liveRegion}>
          <CodeHelp
            error={error}
            onPress={getHelp}
            unknownErrorKey="phoneVerification:codeErrorUnknownContactSupport"
          />
        </View>
      </View>
      <NewZorviButton
        busy={check.loading || resend.loading}
        label={t('phoneVerification:codeCta')}
        mode="outlined"
        onPress={submit}
        size="large"
        testID={TestId.PhoneVerification_CodeSubmit}
      />
      <ReCaptchaCallout />
    </View>
  )
}

const styles = StyleSheet.create({
  content: {flexGrow: 1, gap: StyleConstants.SPACING},
  form: {flexGrow: 1, gap: StyleConstants.SPACING},
})
