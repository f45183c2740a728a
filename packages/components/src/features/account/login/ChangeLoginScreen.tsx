import {useNavigation} from '@react-navigation/native'
import {useQueryClient} from '@tanstack/react-query'
import {useContext, useEffect, useEffectEvent, useRef, useState} from 'react'
import {type HostInstance, StyleSheet, type TextInputInstance, View} from 'react-native'
import {useSelector} from 'react-redux'
import {Addresses} from '@/config/settings'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {selectEmailBeingVerified} from '@/features/auth/emailVerification/emailVerificationSelectors'
import {EmailTextInput} from '@/features/auth/login/email/EmailTextInput'
import {PasswordTextInput} from '@/features/auth/login/email/PasswordTextInput'
import {InvalidatePrivateInfoQuery} from '@/model/account/privateInfo/usePrivateInfoQuery'
import {selectActiveUserId, selectAuthEmail} from '@/model/auth/authSelectors'
import {isEmailAddress} from '@/model/auth/isEmailAddress'
import {LoginService} from '@/model/auth/LoginService'
import {selectActiveUserEmail} from '@/model/auth/settings/userSettingsSelectors'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {LeaveGuard} from '@/ui/forms/LeaveGuard'
import {DismissKeyboard} from '@/ui/keyboard/DismissKeyboard'
import {BackButton} from '@/ui/layout/header/BackButton'
import {MobileHeader} from '@/ui/layout/header/MobileHeader'
import {LoadingScreen} from '@/ui/layout/notes/LoadingScreen'
import {RetryNote} from '@/ui/layout/notes/RetryNote'
import {SharedStyles} from '@/ui/layout/SharedStyles'
import {ZorviScrollView} from '@/ui/layout/ZorviScrollView'
import {StyleConstants} from '@/ui/look/styleConstants'
import {useSnackbarDispatch} from '@/ui/overlays/snackbar/SnackbarContext'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {TestId} from '@/ui/testIds/TestId'
import {describeEmailError, errorSnackbar} from './loginMessages'
import {SaveAtBottom} from './SaveAtBottom'
import {useHasPasswordQuery} from './useSignInMethods'

export function ChangeLoginScreen() {
  const {t} = useTranslation()
  const hasEmail = useSelector(selectActiveUserEmail) !== ''
  const {data: hasPassword, isError, refetch} = useHasPasswordQuery()
  return (
    <View style={SharedStyles.screenContainer}>
      <MobileHeader
        left={<BackButton />}
        title={t(hasEmail ? 'userSettings:updateEmail' : 'userSettings:addEmail')}
        underline
      />
      {hasPassword !== undefined && <ChangeLogin hasPassword={hasPassword} />}
      {hasPassword === undefined && (isError ? <RetryNote onRetry={refetch} /> : <LoadingScreen />)}
    </View>
  )
}

/** Refreshes the private info, which contains the email address. */
const useInvalidatePrivateInfo = () => {
  const client = useQueryClient()
  const {communityId} = useContext(CommunityContext)
  const userId = useSelector(selectActiveUserId)
  return () => InvalidatePrivateInfoQuery(client, communityId, userId)
}

const successDuration = 3000

function ChangeLogin({hasPassword}: {hasPassword: boolean}) {
  const dispatch = useAppDispatch()
  const currentEmail = useSelector(selectActiveUserEmail)
  const {isFocused} = useNavigation()
  const navigation = useZorviNavigation()
  const invalidatePrivateInfo = useInvalidatePrivateInfo()
  const showSnackbar = useShowSnackbar()
  const snackbars = useSnackbarDispatch()
  const {t} = useTranslation()
  const {BUILD_VARIANT_STRING: build} = useZorviConfig()
  const saveButton = useRef<HostInstance>(null)
  const [confirmation, setConfirmation] = useState('')
  const [isBusy, setIsBusy] = useState(false)
  const [hasSaveFailed, setHasSaveFailed] = useState(false)
  const [newEmail, setNewEmail] = useState('')
  const [password, setPassword] = useState('')
  // The new sign-in address while its code is pending. The verification dialog completes the change.
  const [pendingEmail, setPendingEmail] = useState('')
  const isVerifying = useSelector(selectEmailBeingVerified) !== ''
  const authEmail = useSelector(selectAuthEmail)
  const isEmailChanged = pendingEmail !== '' && pendingEmail === authEmail && !isVerifying
  const confirmationInput = useRef<TextInputInstance>(null)
  const passwordInput = useRef<TextInputInstance>(null)

  const validate = () => {
    if (!newEmail || newEmail !== confirmation) {
      return errorSnackbar(t('userSettings:UnmatchEmail'), t('shared:tryAgain'))
    }
    if (!isEmailAddress(newEmail)) {
      return errorSnackbar(t('userSettings:EmailNotValid'), t('shared:tryAgain'))
    }
    // Without the password, only the contact address would change, not the sign-in address.
    return hasPassword && !password
      ? errorSnackbar(t('userSettings:pwIsReqired'), t('userSettings:pwIsReqiredSubtext'))
      : undefined
  }

  const leave = useEffectEvent(() => {
    invalidatePrivateInfo()
    if (isFocused()) navigation.goBack()
  })
  useEffect(() => {
    if (isEmailChanged) leave()
  }, [isEmailChanged])

  const save = async () => {
    const validationError = validate()
    if (validationError) {
      showSnackbar({...validationError, anchorRef: saveButton})
      return
    }
    snackbars({type: 'clear'})
    setIsBusy(true)
    setHasSaveFailed(false)
    try {
      const isCodeSent = await dispatch(LoginService.changeEmail({build, newEmail, password}))
      if (isCodeSent) setPendingEmail(newEmail)
      else {
        invalidatePrivateInfo()
        showSnackbar({
          anchorRef: saveButton,
          autoDismissTimeoutMs: successDuration,
          onCompleted: () => {
            if (isFocused()) navigation.goBack()
          },
          header: t('userSettings:emailUpdated'),
          text: t('userSettings:signInAsBefore'),
          variant: 'dark',
        })
      }
    } catch (error) {
      setHasSaveFailed(true)
      showSnackbar({...describeEmailError(error), anchorRef: saveButton})
    }
    setIsBusy(false)
  }

  const placeholder = currentEmail ? t('userSettings:newEmailPlaceholder') : Addresses.exampleEmail
  return (
    <ZorviScrollView contentContainerStyle={styles.page} keyboardShouldPersistTaps="handled">
      <DismissKeyboard style={styles.form}>
        <LeaveGuard hasUnsavedChanges={hasSaveFailed} isSaving={isBusy} />
        {currentEmail !== '' && (
          <EmailTextInput editable={false} label={t('userSettings:current')} value={currentEmail} />
        )}
        <EmailTextInput
          label={t(currentEmail ? 'userSettings:newEmail' : 'shared:email')}
          onChangeText={setNewEmail}
          onSubmitEditing={() => confirmationInput.current?.focus()}
          placeholder={placeholder}
          testID={TestId.ChangeLogin_NewEmail}
          value={newEmail}
        />
        <EmailTextInput
          label={t('userSettings:confirmEmail')}
          onChangeText={setConfirmation}
          onSubmitEditing={() => {
            if (hasPassword) passwordInput.current?.focus()
            else void save()
          }}
          placeholder={placeholder}
          ref={confirmationInput}
          returnKeyType="done"
          testID={TestId.ChangeLogin_ConfirmNewEmail}
          value={confirmation}
        />
        {hasPassword && (
          <PasswordTextInput
            label={t('shared:password')}
            onChangeText={setPassword}
            onSubmitEditing={() => void save()}
            ref={passwordInput}
            returnKeyType="done"
            testID={TestId.ChangeLogin_Password}
            value={password}
          />
        )}
        <SaveAtBottom
          busy={isBusy}
          onPress={() => void save()}
          ref={saveButton}
          testID={TestId.ChangeLogin_Save}
        />
      </DismissKeyboard>
    </ZorviScrollView>
  )
}

const styles = StyleSheet.create({
  form: {flex: 1, gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
  page: {flexGrow: 1},
})
