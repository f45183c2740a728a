import {useRoute} from '@react-navigation/native'
import type {ReactNode} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {PhoneNumberVerificationCodeContent} from '@/features/auth/phoneVerification/PhoneNumberVerificationCodeContent'
import {PhoneNumberVerificationRequestContent} from '@/features/auth/phoneVerification/PhoneNumberVerificationRequestContent'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectAuthPhoneNumber} from '@/model/auth/authSelectors'
import {
  AppPhoneVerificationAdapter,
  hasRequestedCode,
} from '@/model/auth/phoneVerification/AppPhoneVerificationAdapter'
import type {RouteOf} from '@/model/navigation/screenTable'
import {useContinueWhenFocused} from '@/model/navigation/useContinueWhenFocused'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {TitledScreen} from '@/ui/layout/header/TitledScreen'
import {SharedStyles} from '@/ui/layout/SharedStyles'
import {ZorviScrollView} from '@/ui/layout/ZorviScrollView'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {AccountSettingsScreen} from '../login/AccountSettingsScreen'

const context = 'user-settings'

function Frame({children, title}: {children: ReactNode; title: string}) {
  return (
    <TitledScreen title={title}>
      <ZorviScrollView
        contentContainerStyle={styles.content}
        // Keeps the button below the field visible, because numeric keyboards have no return key.
        keyboardOffset={110}
        style={styles.frame}
      >
        {children}
      </ZorviScrollView>
    </TitledScreen>
  )
}

export function PhoneNumberVerificationRequestScreen() {
  const continueWhenFocused = useContinueWhenFocused()
  const navigation = useZorviNavigation()
  const hasNumber = useSelector(selectAuthPhoneNumber) !== ''
  const {t} = useTranslation()
  return (
    <Frame
      title={t(
        hasNumber
          ? 'phoneVerification:updatePhoneNumberPageHeader'
          : 'phoneVerification:addPhoneNumberPageHeader',
      )}
    >
      <PhoneNumberVerificationRequestContent
        context={context}
        onSuccess={sentCode =>
          continueWhenFocused(() =>
            navigation.goToUserSettings_PhoneNumberVerificationCodeScreen(sentCode),
          )
        }
        verificationAdapter={AppPhoneVerificationAdapter}
      />
    </Frame>
  )
}

export function PhoneNumberVerificationCodeScreen() {
  const continueWhenFocused = useContinueWhenFocused()
  const navigation = useZorviNavigation()
  const {t} = useTranslation()
  const {params} = useRoute<RouteOf<'PhoneNumberVerificationCodeScreen'>>()
  const {country, phoneNumber = '', verificationId = ''} = params ?? {}
  // After a page reload, the pending verification is lost.
  if (!phoneNumber || !hasRequestedCode(verificationId))
    return <PhoneNumberVerificationRequestScreen />
  return (
    <Frame title={t('phoneVerification:codePageHeader')}>
      <PhoneNumberVerificationCodeContent
        autoFocus
        context={context}
        country={country}
        onInvalidVerificationId={navigation.goToUserSettings_PhoneNumberVerificationScreen}
        onSuccess={() =>
          continueWhenFocused(navigation.goToUserSettings_PhoneNumberVerificationConfirmScreen)
        }
        phoneNumber={phoneNumber}
        verificationAdapter={AppPhoneVerificationAdapter}
        verificationId={verificationId}
      />
    </Frame>
  )
}

export function PhoneNumberVerificationConfirmScreen() {
  const {params} = useRoute<RouteOf<'PhoneNumberVerificationConfirmScreen'>>()
  // Opened by its link, without a verification before it, this route shows the account settings.
  return params?.isVerified === true ? <Confirmation /> : <AccountSettingsScreen />
}

function Confirmation() {
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const {t} = useTranslation()
  return (
    <View style={[SharedStyles.screenContainer, styles.confirmation]}>
      <View style={styles.message}>
        <ZorviTypography style={styles.emoji}>🎉</ZorviTypography>
        <ZorviTypography align="center" role="heading" variant="title1-bold">
          {t('phoneVerification:confirmHeader')}
        </ZorviTypography>
        <ZorviTypography align="center">{t('phoneVerification:confirmBody')}</ZorviTypography>
      </View>
      <NewZorviButton
        label={t('phoneVerification:confirmCta')}
        onPress={() => {
          logger.logEvent(AnalyticsEvent.PhoneVerification_SuccessProceed)
          navigation.leavePhoneVerification()
        }}
        size="large"
        testID={TestId.PhoneVerification_SuccessSubmit}
      />
    </View>
  )
}

const styles = StyleSheet.create({
  confirmation: {padding: StyleConstants.SPACING},
  content: {flexGrow: 1, padding: StyleConstants.SPACING},
  emoji: {fontSize: 64, lineHeight: 80},
  frame: {borderTopColor: NewPalette.grey[200], borderTopWidth: 1, flex: 1},
  message: {alignItems: 'center', flex: 1, gap: StyleConstants.SPACING, justifyContent: 'center'},
})
