import ChevronLeft from 'lucide-react-native/icons/chevron-left'
import X from 'lucide-react-native/icons/x'
import {type ReactNode, useContext} from 'react'
import {Platform, StyleSheet, Text, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {ZorviIconButton} from '@/ui/buttons/ZorviIconButton'
import {GandroContext} from '@/ui/flow/GandroContext'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {PhoneNumberVerificationCodeContent} from './PhoneNumberVerificationCodeContent'
import {PhoneNumberVerificationRequestContent} from './PhoneNumberVerificationRequestContent'
import {PhoneVerificationDialogStep, useVerificationContext} from './VerificationContext'

const context = 'phone-verification-dialog'

function Step({children}: {children: ReactNode}) {
  const {bottom} = useSafeAreaInsets()
  // The sheet already adds padding for the safe area.
  return <View style={[styles.step, {paddingBottom: Math.max(24 - bottom, 0)}]}>{children}</View>
}

type StepHeaderProps = {onBack?: () => void; step: PhoneVerificationDialogStep; title: string}

function StepHeader({onBack, step, title}: StepHeaderProps) {
  const {t} = useTranslation()
  const {onDismiss} = useVerificationContext()
  return (
    <View style={styles.header}>
      {onBack && (
        <ZorviIconButton
          Icon={ChevronLeft}
          accessibilityLabel={t('shared:back')}
          onPress={onBack}
          size={30}
        />
      )}
      <ZorviTypography role="heading" style={styles.title} variant="title2-bold">
        {title}
      </ZorviTypography>
      <ZorviIconButton
        Icon={X}
        accessibilityLabel={t('shared:close')}
        onPress={() => onDismiss({step})}
        size={30}
      />
    </View>
  )
}

export function PhoneNumberStep() {
  const {t} = useTranslation()
  const {onNext} = useContext(GandroContext)
  const {onCodeSent, verificationAdapter} = useVerificationContext()
  return (
    <Step>
      <StepHeader
        step={PhoneVerificationDialogStep.PhoneNumber}
        title={t('trustSafety:phoneVerification.title')}
      />
      <ZorviTypography>{t('trustSafety:phoneVerification.subhead')}</ZorviTypography>
      <PhoneNumberVerificationRequestContent
        context={context}
        onSuccess={sentCode => {
          onCodeSent(sentCode)
          void onNext()
        }}
        verificationAdapter={verificationAdapter}
      />
    </Step>
  )
}

export function VerificationCodeStep() {
  const {t} = useTranslation()
  const {onBack, onNext} = useContext(GandroContext)
  const {country, onDismiss, phoneNumber, verificationAdapter, verificationId} =
    useVerificationContext()
  if (!phoneNumber || !verificationId) return null
  return (
    <Step>
      <PhoneNumberVerificationCodeContent
        FieldLabel={
          <StepHeader
            onBack={onBack}
            step={PhoneVerificationDialogStep.VerificationCode}
            title={t('phoneVerification:codeNumberInputLabel')}
          />
        }
        context={context}
        country={country ?? undefined}
        onInvalidVerificationId={onBack}
        onSuccess={() => void onNext()}
        onSupportChat={() => onDismiss({step: PhoneVerificationDialogStep.VerificationCode})}
        phoneNumber={phoneNumber}
        resetInitialState
        verificationAdapter={verificationAdapter}
        verificationId={verificationId}
      />
    </Step>
  )
}

export function SuccessStep() {
  const {t} = useTranslation()
  const {onNext} = useContext(GandroContext)
  const {onDismiss} = useVerificationContext()
  const finish = async () => {
    await onNext()
    onDismiss({step: PhoneVerificationDialogStep.Success})
  }
  return (
    <Step>
      <View style={styles.success}>
        <Text allowFontScaling={false} style={styles.emoji}>
          🎉
        </Text>
        <ZorviTypography align="center" role="heading" variant="title1-bold">
          {t('phoneVerification:confirmHeader')}
        </ZorviTypography>
        <ZorviTypography align="center">{t('phoneVerification:confirmBody')}</ZorviTypography>
      </View>
      <NewZorviButton
        label={t('shared:ok')}
        onPress={() => void finish()}
        size="large"
        testID={TestId.PhoneVerification_SuccessSubmit}
      />
    </Step>
  )
}

const styles = StyleSheet.create({
  emoji: {fontSize: 64},
  header: {...ViewStyles.Row, gap: StyleConstants.SPACING / 2},
  step: {
    ...(Platform.OS === 'android' ? {height: 400} : {flex: 1}),
    gap: StyleConstants.SPACING,
    padding: StyleConstants.SPACING,
  },
  success: {
    alignItems: 'center',
    flexGrow: 1,
    gap: StyleConstants.SPACING,
    justifyContent: 'center',
  },
  title: {flex: 1},
})
