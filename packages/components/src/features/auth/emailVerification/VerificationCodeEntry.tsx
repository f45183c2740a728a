import Mail from 'lucide-react-native/icons/mail'
import {type ReactNode, useEffect} from 'react'
import {StyleSheet, View} from 'react-native'
import {NewZorviButton} from '../../../ui/buttons/NewZorviButton'
import {NewZorviTextInput} from '../../../ui/inputs/NewZorviTextInput'
import {NewPalette} from '../../../ui/look/palette'
import {ZorviTypography} from '../../../ui/text/ZorviTypography'
import {useLoggingService} from '../../../model/analytics/LoggingContext'
import {WarmUpFunction} from '../../../model/data/WarmUpFunction'
import {isCode, readCode} from './useEmailVerification'

type VerificationCodeEntryProps = {
  code: string
  email: string
  isWrong: boolean
  onChangeCode: (code: string) => void
  onStartOver: () => void
  onSubmit: (code: string) => void
  /** The field was left with something that is no code. */
  onWrongCode: () => void
}

/** Takes the code of the mail, and helps whoever looks for that. */
export function VerificationCodeEntry({
  code,
  email,
  isWrong,
  onChangeCode,
  onStartOver,
  onSubmit,
  onWrongCode,
}: VerificationCodeEntryProps) {
  const logger = useLoggingService()
  useEffect(() => void WarmUpFunction('signInLinkFromCode', logger), [logger])

  const submit = () => {
    if (isCode(code)) onSubmit(readCode(code))
  }
  const leave = () => {
    onChangeCode(readCode(code))
    if (readCode(code) && !isCode(code)) onWrongCode()
  }

  return (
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
            isWrong &&
            'Double-check your verification code matches the most recent email you received from Zorvi.'
          }
          keyboardType="number-pad"
          label="Verification code"
          onBlur={leave}
          onChangeText={onChangeCode}
          onSubmitEditing={submit}
          placeholder="e.g. 123456"
          value={code}
        />
      </View>
      <NewZorviButton disabled={!code} label="Next" onPress={submit} width="100%" />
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
            onPress={onStartOver}
            variant="body2-medium"
          >
            Start over
          </ZorviTypography>
        </Hint>
      </View>
    </>
  )
}

function Hint({children, isBold = false}: {children: ReactNode; isBold?: boolean}) {
  return (
    <ZorviTypography
      color={NewPalette.grey[500]}
      variant={isBold ? 'caption-medium' : 'caption-regular'}
    >
      {children}
    </ZorviTypography>
  )
}

const styles = StyleSheet.create({wide: {gap: 4, width: '100%'}})
