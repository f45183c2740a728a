import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {getErrorCode} from '@/model/data/getErrorCode'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {Spinner} from '@/ui/buttons/Spinner'
import {Spacer} from '@/ui/layout/Spacer'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {AboveScreens} from '@/ui/overlays/layers/AboveScreens'
import {ZorviModal} from '@/ui/overlays/ZorviModal'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {
  type EmailVerificationSteps,
  isDisconnected,
  useEmailVerification,
} from './useEmailVerification'
import {VerificationCodeEntry} from './VerificationCodeEntry'

type PureEmailVerificationResultProps = EmailVerificationSteps & {
  email: string
  /** The current sign-in address, which stays valid until the new one is verified. */
  currentEmail?: string
}

/** Continues when the user enters the emailed code or opens the emailed link. */
export function PureEmailVerificationResult({
  currentEmail,
  email,
  ...steps
}: PureEmailVerificationResultProps) {
  const {t} = useTranslation()
  const {cancel, failure, showInvalidCode, state, submitCode} = useEmailVerification(steps)
  const isTaken = getErrorCode(failure) === 'already-exists'
  // Keeps a rejected code, so that the user can correct it.
  const [code, setCode] = useState('')
  const [isVisible, setIsVisible] = useState(true)

  const close = () => {
    setIsVisible(false)
    cancel()
  }
  const startOver = (label: string) => (
    <NewZorviButton
      color={NewPalette.grey[500]}
      label={label}
      mode="outlined"
      onPress={close}
      size="small"
    />
  )

  return (
    <AboveScreens>
      <ZorviModal
        accessibilityLabel={t('emailVerification:codeLabel')}
        dismissable={false}
        dismissableByKeys
        onDismiss={close}
        repositionForKeyboard
        style={styles.box}
        visible={isVisible}
      >
        <View style={styles.content}>
          {(state === 'PENDING_SIGN_IN_LINK' || state === 'ERROR_VERIFICATION_CODE') && (
            <VerificationCodeEntry
              code={code}
              currentEmail={currentEmail}
              email={email}
              errorKey={
                state === 'ERROR_VERIFICATION_CODE'
                  ? isDisconnected(failure)
                    ? 'shared:errorCheckInternetConnection'
                    : 'emailVerification:codeWrong'
                  : undefined
              }
              onChangeCode={setCode}
              onStartOver={close}
              onSubmit={submitCode}
              onWrongCode={showInvalidCode}
            />
          )}
          {state === 'ERROR_SIGNING_IN' && (
            <>
              <ZorviTypography accessibilityLiveRegion="polite" align="center">
                {t(isTaken ? 'userSettings:emailAlreadyInUse' : 'emailVerification:failed')}
              </ZorviTypography>
              <ZorviTypography align="center">
                {isTaken
                  ? t('emailVerification:takenAdvice', {email})
                  : t('emailVerification:failedAdvice')}
              </ZorviTypography>
              {startOver(t('emailVerification:startOver'))}
            </>
          )}
          {(state === 'SIGNING_IN' || state === 'SUCCESS') && (
            <>
              <Spinner size="large" />
              <ZorviTypography accessibilityLiveRegion="polite" align="center">
                {t(
                  state === 'SUCCESS'
                    ? 'emailVerification:loading'
                    : 'emailVerification:completing',
                )}
              </ZorviTypography>
              <Spacer size={0} />
              {startOver(t('shared:cancel'))}
            </>
          )}
        </View>
      </ZorviModal>
    </AboveScreens>
  )
}

const styles = StyleSheet.create({
  box: {width: '90%'},
  content: {
    alignItems: 'center',
    gap: StyleConstants.SPACING,
    padding: 1.5 * StyleConstants.SPACING,
  },
})
