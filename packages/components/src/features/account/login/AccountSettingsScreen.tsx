import FontAwesome from '@expo/vector-icons/FontAwesome'
import KeyRound from 'lucide-react-native/icons/key-round'
import LogOut from 'lucide-react-native/icons/log-out'
import Mail from 'lucide-react-native/icons/mail'
import Phone from 'lucide-react-native/icons/phone'
import Trash2 from 'lucide-react-native/icons/trash-2'
import User from 'lucide-react-native/icons/user'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectAuthPhoneNumber, selectAuthProvider} from '@/model/auth/authSelectors'
import {
  selectActiveUserEmail,
  selectUserSettingsFetched,
} from '@/model/auth/settings/userSettingsSelectors'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {textSeparator} from '@/translations/textSeparator'
import {useTranslation} from '@/translations/useTranslation'
import {TitledScreen} from '@/ui/layout/header/TitledScreen'
import {HorizontalSeparator} from '@/ui/layout/HorizontalSeparator'
import {ZorviScrollView} from '@/ui/layout/ZorviScrollView'
import {ZorviTextListItem} from '@/ui/lists/ZorviTextListItem'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {DeleteAccountModal} from './DeleteAccountModal'
import {LogOutModal} from './LogOutModal'
import {useHasPasswordQuery} from './useSignInMethods'

/** The user's sign-in methods, with buttons to log out and to delete the account. */
export function AccountSettingsScreen() {
  const {t} = useTranslation()
  return (
    <TitledScreen title={t('userSettings:account')}>
      <ZorviScrollView contentContainerStyle={styles.content}>
        <AccountSettings />
      </ZorviScrollView>
    </TitledScreen>
  )
}

const socialLogins: Record<string, {icon: 'apple' | 'google'; name: string}> = {
  'apple.com': {icon: 'apple', name: 'Apple'},
  'google.com': {icon: 'google', name: 'Google'},
}

function AccountSettings() {
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const email = useSelector(selectActiveUserEmail)
  const phoneNumber = useSelector(selectAuthPhoneNumber)
  const social = socialLogins[useSelector(selectAuthProvider)]
  // On a new device, the user's settings load a moment after the screen opens.
  const areSettingsLoaded = useSelector(selectUserSettingsFetched)
  const mayAddEmail = areSettingsLoaded && !email
  const mayAddPhoneNumber = areSettingsLoaded && !phoneNumber
  const {data: hasPassword} = useHasPasswordQuery()
  const {t} = useTranslation()
  const [isLoggingOut, askToLogOut, closeLogOut] = useZorviDialogState()
  const [isDeleting, askToDelete, closeDeletion] = useZorviDialogState()

  return (
    <>
      <ZorviTextListItem
        Icon={Mail}
        description={mayAddEmail ? t('userSettings:addAnEmail') : email}
        descriptionStyle={mayAddEmail && styles.link}
        onPress={() => {
          logger.logEvent(AnalyticsEvent.Account_ChangeLogin)
          navigation.goToUserSettings_ChangeLoginScreen()
        }}
        testID={TestId.AccountSettings_Email}
        title={t('shared:email')}
      />
      <HorizontalSeparator />
      {hasPassword && (
        <>
          <ZorviTextListItem
            Icon={KeyRound}
            description={t('userSettings:changePw')}
            onPress={() => {
              logger.logEvent(AnalyticsEvent.Account_ChangePassword)
              navigation.goToUserSettings_ChangePasswordScreen()
            }}
            testID={TestId.AccountSettings_Password}
            title={t('shared:password')}
          />
          <HorizontalSeparator />
        </>
      )}
      {social && (
        <View style={styles.social}>
          <User color={NewPalette.fg} size={24} />
          <ZorviTypography>
            {t('userSettings:signedInWith') + textSeparator()}
            <ZorviTypography variant="body1-semibold">{social.name}</ZorviTypography>
          </ZorviTypography>
          <FontAwesome color={NewPalette.fg} name={social.icon} size={20} />
        </View>
      )}
      <ZorviTextListItem
        Icon={Phone}
        description={mayAddPhoneNumber ? t('userSettings:addAPhoneNumber') : phoneNumber}
        descriptionStyle={mayAddPhoneNumber && styles.link}
        onPress={() => {
          logger.logEvent(AnalyticsEvent.Account_ChangeLogin)
          navigation.goToUserSettings_PhoneNumberVerificationScreen()
        }}
        testID={TestId.AccountSettings_PhoneNumber}
        title={t('shared:phoneNumberInputLabel')}
      />
      <HorizontalSeparator />
      <ZorviTextListItem
        Icon={LogOut}
        onPress={askToLogOut}
        testID={TestId.MyAccount_LogOut_Start}
        title={t('userSettings:logOut')}
      />
      <HorizontalSeparator />
      <ZorviTextListItem
        Icon={Trash2}
        color={NewPalette.grey[500]}
        onPress={() => {
          logger.logEvent(AnalyticsEvent.Account_Delete_Start)
          askToDelete()
        }}
        title={t('userSettings:deleteAccount')}
      />
      <LogOutModal onDismiss={closeLogOut} visible={isLoggingOut} />
      <DeleteAccountModal onDismiss={closeDeletion} visible={isDeleting} />
    </>
  )
}

const styles = StyleSheet.create({
  content: {padding: StyleConstants.SPACING},
  link: {color: NewPalette.secondary.base, textDecorationLine: 'underline'},
  social: {
    alignItems: 'center',
    flexDirection: 'row',
    gap: 8,
    marginBottom: StyleConstants.SPACING,
  },
})
