import Mail from 'lucide-react-native/icons/mail'
import {useEffect, useEffectEvent, useRef, useState} from 'react'
import {ScrollView, StyleSheet, View} from 'react-native'
import {NewZorviButton} from '../../../ui/buttons/NewZorviButton'
import {Spinner} from '../../../ui/buttons/Spinner'
import {NewZorviTextInput} from '../../../ui/inputs/NewZorviTextInput'
import {Spacer} from '../../../ui/layout/Spacer'
import {NewPalette} from '../../../ui/look/palette'
import {StyleConstants} from '../../../ui/look/styleConstants'
import {ZorviModal} from '../../../ui/overlays/ZorviModal'
import {ZorviTypography} from '../../../ui/text/ZorviTypography'
import {AnalyticsEvent} from '../../analytics/AnalyticsEvent'
import {useLoggingService} from '../../analytics/LoggingContext'
import {WarmUpFunction} from '../../data/WarmUpFunction'

type EmailVerificationUiState =
  'ERROR_SIGNING_IN' | 'ERROR_VERIFICATION_CODE' | 'PENDING_SIGN_IN_LINK' | 'SIGNING_IN' | 'SUCCESS'

type PureEmailVerificationResultProps = {
  activeUserId: string
  email: string
  onReset?: () => void
  /** Signs in with the given link, else with the delivered one. */
  onSignIn: (link?: string) => Promise<unknown>
  /** The link that a code stands for; none, or 'bad-request', for a wrong code. */
  onSignInLinkFromVerificationCode: (code: string) => Promise<string>
  onSuccess?: () => void
  onVerifiedWithVerificationCode: (code: string) => Promise<unknown>
  onVerifyEmail: () => Promise<unknown>
  /** The mailed link, once it has been opened somewhere. */
  signInLink: string
}

const eventProperties = {authProvider: 'email', context: 'login'}

/** Some failures come without an error. */
const textOf = (error: unknown) => (error instanceof Error ? error.message : String(error ?? ''))

const isCode = (text: string) => /^\d{6}$/.test(text.trim())

/** Waits for the code or the link of the mail, whichever comes first. */
export function PureEmailVerificationResult({
  activeUserId,
  email,
  onReset,
  onSignIn,
  onSignInLinkFromVerificationCode,
  onSuccess,
  onVerifiedWithVerificationCode,
  onVerifyEmail,
  signInLink,
}: PureEmailVerificationResultProps) {
  const logger = useLoggingService()
  const [state, setState] = useState<EmailVerificationUiState>('PENDING_SIGN_IN_LINK')
  const [code, setCode] = useState('')
  const [lastLinkAttempt, setLastLinkAttempt] = useState('')
  const [isVisible, setIsVisible] = useState(true)
  const isAbandoned = useRef(false)
  const isCodeState = state === 'PENDING_SIGN_IN_LINK' || state === 'ERROR_VERIFICATION_CODE'

  useEffect(() => {
    void WarmUpFunction('signInLinkFromCode', logger)
  }, [logger])

  const fail = (error: unknown, next: EmailVerificationUiState) => {
    if (isAbandoned.current) return
    logger.logEvent(AnalyticsEvent.LOGIN_EMAIL_FAILURE, {...eventProperties, error: textOf(error)})
    setState(next)
  }

  const succeed = () => {
    if (isAbandoned.current) return
    setTimeout(() => logger.logEvent(AnalyticsEvent.LOGIN_EMAIL_VERIFIED, eventProperties), 100)
    setState('SUCCESS')
    onSuccess?.()
  }

  const submitCode = async () => {
    if (!isCode(code)) return
    const typed = code.trim()
    setState('SIGNING_IN')
    let link = ''
    try {
      link = await onSignInLinkFromVerificationCode(typed)
    } catch (error) {
      fail(error, 'ERROR_VERIFICATION_CODE')
      return
    }
    if (isAbandoned.current) return
    if (!link || link === 'bad-request') {
      setState('ERROR_VERIFICATION_CODE')
      return
    }
    logger.logEvent(AnalyticsEvent.LOGIN_EMAIL_SIGNING_IN, eventProperties)
    try {
      await onSignIn(link)
      if (isAbandoned.current) return
      await onVerifiedWithVerificationCode(typed)
      succeed()
    } catch (error) {
      fail(error, 'ERROR_SIGNING_IN')
    }
  }

  // Somebody who got signed in after all makes a failed link worth another try.
  const linkAttempt = signInLink && `${activeUserId} ${signInLink}`
  if (linkAttempt !== lastLinkAttempt && state !== 'SIGNING_IN' && state !== 'SUCCESS') {
    setLastLinkAttempt(linkAttempt)
    if (linkAttempt) setState('SIGNING_IN')
  }
  const followLink = useEffectEvent(async () => {
    logger.logEvent(AnalyticsEvent.LOGIN_EMAIL_SIGNING_IN, eventProperties)
    await onSignIn()
    if (!isAbandoned.current) await onVerifyEmail()
  })
  const handleLinkSuccess = useEffectEvent(succeed)
  const handleLinkFailure = useEffectEvent((error: unknown) => fail(error, 'ERROR_SIGNING_IN'))
  useEffect(() => {
    if (!lastLinkAttempt) return
    followLink().then(
      () => handleLinkSuccess(),
      error => handleLinkFailure(error),
    )
  }, [lastLinkAttempt])

  const abandon = () => {
    isAbandoned.current = true
    setIsVisible(false)
    logger.logEvent(AnalyticsEvent.LOGIN_CANCEL, eventProperties)
    onReset?.()
  }

  const leaveCode = () => {
    setCode(code.trim())
    if (code.trim() && !isCode(code)) setState('ERROR_VERIFICATION_CODE')
  }

  const startOver = (label: string) => (
    <NewZorviButton
      color={NewPalette.grey[500]}
      label={label}
      mode="outlined"
      onPress={abandon}
      size="small"
    />
  )

  return (
    <ZorviModal
      accessibilityLabel="Verification code"
      dismissable={false}
      dismissableByKeys
      onDismiss={abandon}
      repositionForKeyboard
      style={styles.box}
      visible={isVisible}
    >
      <ScrollView contentContainerStyle={styles.content} keyboardShouldPersistTaps="handled">
        {isCodeState && (
          <>
            <Mail color={NewPalette.secondary.base} size={64} />
            <ZorviTypography align="center">
              Enter the verification code that we just sent to your email.
            </ZorviTypography>
            <View style={styles.wide}>
              <NewZorviTextInput
                autoComplete="one-time-code"
                autoFocus
                error={
                  state === 'ERROR_VERIFICATION_CODE' &&
                  'Double-check your verification code matches the most recent email you received from Zorvi.'
                }
                keyboardType="number-pad"
                label="Verification code"
                onBlur={leaveCode}
                onChangeText={setCode}
                onSubmitEditing={submitCode}
                placeholder="e.g. 123456"
                value={code}
              />
            </View>
            <NewZorviButton disabled={!code} label="Next" onPress={submitCode} width="100%" />
            <View style={styles.wide}>
              <Hint>Don&apos;t see the email yet?</Hint>
              <Hint>
                1. Double check that <Hint isBold>{email}</Hint> is correct.
              </Hint>
              <Hint>2. Search your inbox for &quot;Zorvi&quot;.</Hint>
              <Hint>3. Give it a few minutes and try again.</Hint>
              <Hint>
                4. Still stuck?{' '}
                <ZorviTypography
                  color={NewPalette.secondary.base}
                  onPress={abandon}
                  variant="body2-medium"
                >
                  Start over
                </ZorviTypography>
              </Hint>
            </View>
          </>
        )}
        {state === 'ERROR_SIGNING_IN' && (
          <>
            <ZorviTypography accessibilityLiveRegion="polite" align="center">
              Something went wrong. This can happen if your sign-in email expired, has already been
              used, or if a newer one exists.
            </ZorviTypography>
            <ZorviTypography align="center">
              Try starting over and be careful to use only the most recent sign-in email.
            </ZorviTypography>
            {startOver('Start over')}
          </>
        )}
        {(state === 'SIGNING_IN' || state === 'SUCCESS') && (
          <>
            <Spinner size="large" />
            <ZorviTypography accessibilityLiveRegion="polite" align="center">
              {state === 'SUCCESS'
                ? 'Loading your data...'
                : 'Completing email verification...\nHang tight!'}
            </ZorviTypography>
            <Spacer size={0} />
            {startOver('Cancel')}
          </>
        )}
      </ScrollView>
    </ZorviModal>
  )
}

function Hint({children, isBold = false}: {children: React.ReactNode; isBold?: boolean}) {
  return (
    <ZorviTypography
      color={NewPalette.grey[500]}
      variant={isBold ? 'caption-medium' : 'caption-regular'}
    >
      {children}
    </ZorviTypography>
  )
}

const styles = StyleSheet.create({
  box: {width: '90%'},
  content: {
    alignItems: 'center',
    gap: StyleConstants.SPACING,
    padding: 1.5 * StyleConstants.SPACING,
  },
  wide: {gap: 4, width: '100%'},
})
