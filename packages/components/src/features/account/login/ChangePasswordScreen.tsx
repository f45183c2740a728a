import {useRef, useState} from 'react'
import {type HostInstance, StyleSheet, type TextInputInstance} from 'react-native'
import {PasswordTextInput} from '@/features/auth/login/email/PasswordTextInput'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {LoginService} from '@/model/auth/LoginService'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {LeaveGuard} from '@/ui/forms/LeaveGuard'
import {DismissKeyboard} from '@/ui/keyboard/DismissKeyboard'
import {TitledScreen} from '@/ui/layout/header/TitledScreen'
import {ZorviScrollView} from '@/ui/layout/ZorviScrollView'
import {StyleConstants} from '@/ui/look/styleConstants'
import {useSnackbarDispatch} from '@/ui/overlays/snackbar/SnackbarContext'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {describePasswordError, errorSnackbar} from './loginMessages'
import {SaveAtBottom} from './SaveAtBottom'

export function ChangePasswordScreen() {
  const {t} = useTranslation()
  return (
    <TitledScreen title={t('userSettings:changePwTitle')} underline>
      <ChangePassword />
    </TitledScreen>
  )
}

function ChangePassword() {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const showSnackbar = useShowSnackbar()
  const snackbars = useSnackbarDispatch()
  const {t} = useTranslation()
  const saveButton = useRef<HostInstance>(null)
  const [confirmation, setConfirmation] = useState('')
  const [currentPassword, setCurrentPassword] = useState('')
  const [isBusy, setIsBusy] = useState(false)
  const [hasSaveFailed, setHasSaveFailed] = useState(false)
  const [newPassword, setNewPassword] = useState('')
  const newInput = useRef<TextInputInstance>(null)
  const confirmationInput = useRef<TextInputInstance>(null)

  const validate = () => {
    if (!currentPassword) {
      return {
        ...errorSnackbar(t('userSettings:pwIsReqired'), t('userSettings:pwIsReqiredSubtext')),
        variant: 'dark' as const,
      }
    }
    return newPassword && newPassword === confirmation
      ? undefined
      : errorSnackbar(t('userSettings:unMatchNewPw'), t('userSettings:unMatchNewPwSubtext'))
  }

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
      await dispatch(LoginService.changePassword({currentPassword, newPassword}, logger))
      showSnackbar({anchorRef: saveButton, text: t('userSettings:pwUpdated'), variant: 'dark'})
    } catch (error) {
      setHasSaveFailed(true)
      showSnackbar({...describePasswordError(error), anchorRef: saveButton, variant: 'dark'})
    }
    setIsBusy(false)
  }

  return (
    <ZorviScrollView contentContainerStyle={styles.page} keyboardShouldPersistTaps="handled">
      <DismissKeyboard style={styles.form}>
        <LeaveGuard hasUnsavedChanges={hasSaveFailed} isSaving={isBusy} />
        <PasswordTextInput
          label={t('userSettings:current')}
          onChangeText={setCurrentPassword}
          onSubmitEditing={() => newInput.current?.focus()}
          returnKeyType="next"
          value={currentPassword}
        />
        <PasswordTextInput
          label={t('userSettings:new')}
          newPassword
          onChangeText={setNewPassword}
          onSubmitEditing={() => confirmationInput.current?.focus()}
          ref={newInput}
          returnKeyType="next"
          value={newPassword}
        />
        <PasswordTextInput
          label={t('userSettings:confirmNew')}
          newPassword
          onChangeText={setConfirmation}
          onSubmitEditing={() => void save()}
          ref={confirmationInput}
          returnKeyType="done"
          value={confirmation}
        />
        <SaveAtBottom busy={isBusy} onPress={() => void save()} ref={saveButton} />
      </DismissKeyboard>
    </ZorviScrollView>
  )
}

const styles = StyleSheet.create({
  form: {flex: 1, gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
  page: {flexGrow: 1},
})
