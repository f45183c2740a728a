import CircleAlert from 'lucide-react-native/icons/circle-alert'
import {getErrorCode} from '@/model/data/getErrorCode'
import {t} from '@/translations/translate'
import {localizeServiceMessage} from '@/translations/localizeServiceMessage'
import type {SnackbarOptions} from '@/ui/overlays/snackbar/snackbarOptions'

const offlineCodes = ['auth/network-request-failed', 'database/disconnected', 'unavailable']

/** Stays open until the user closes it. */
export const errorSnackbar = (header: string, text: string): SnackbarOptions => ({
  Icon: CircleAlert,
  autoDismissTimeoutMs: null,
  header,
  text,
  variant: 'danger',
})

/** Errors that the email and the password form share. */
const describeOtherError = (error: unknown, text: string) =>
  offlineCodes.includes(getErrorCode(error))
    ? errorSnackbar(t('userSettings:noConnection'), t('userSettings:noConnectionSubtext'))
    : errorSnackbar(t('shared:genericErrorShort'), text)

export const describeEmailError = (error: unknown): SnackbarOptions => {
  switch (getErrorCode(error)) {
    case 'already-exists':
    case 'auth/email-already-in-use':
      return errorSnackbar(
        t('userSettings:emailAlreadyInUse'),
        t('userSettings:emailAlreadyInUseSubtext'),
      )
    case 'auth/invalid-email':
      return errorSnackbar(t('userSettings:InvalidEmail'), t('shared:tryAgain'))
    // With email enumeration protection, Firebase Auth reports a wrong password as `invalid-credential`.
    case 'auth/invalid-credential':
    case 'auth/wrong-password':
      return errorSnackbar(t('userSettings:wrongPw'), t('userSettings:wrongPwSubtext'))
    default:
      return describeOtherError(error, t('shared:contactToSupport'))
  }
}

export const describePasswordError = (error: unknown): SnackbarOptions => {
  switch (getErrorCode(error)) {
    case 'auth/weak-password':
      return errorSnackbar(
        t('userSettings:weakPw'),
        localizeServiceMessage(
          error instanceof Error ? error.message : '',
          t('userSettings:weakPwSubtext'),
        ),
      )
    // With email enumeration protection, Firebase Auth reports a wrong password as `invalid-credential`.
    case 'auth/invalid-credential':
    case 'auth/wrong-password':
      return errorSnackbar(t('userSettings:wrongPw'), t('userSettings:wrongPwSubtext'))
    default:
      return describeOtherError(error, t('userSettings:tryDifferentPw'))
  }
}
