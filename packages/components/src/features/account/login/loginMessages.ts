import CircleAlert from 'lucide-react-native/icons/circle-alert'
import {getErrorCode} from '@/model/data/getErrorCode'
import {t} from '@/translations/translate'
import {wordsOfService} from '@/translations/wordsOfService'
import type {SnackbarOptions} from '@/ui/overlays/snackbar/snackbarOptions'

const offlineCodes = ['auth/network-request-failed', 'database/disconnected', 'unavailable']

/** Stays until the person closes it. */
export const refusal = (header: string, text: string): SnackbarOptions => ({
  Icon: CircleAlert,
  autoDismissTimeoutMs: null,
  header,
  text,
  variant: 'danger',
})

/** What can go wrong with either form. */
const describeOther = (error: unknown, text: string) =>
  offlineCodes.includes(getErrorCode(error))
    ? refusal(t('userSettings:noConnection'), t('userSettings:noConnectionSubtext'))
    : refusal(t('shared:genericErrorShort'), text)

export const describeEmailError = (error: unknown): SnackbarOptions => {
  switch (getErrorCode(error)) {
    case 'already-exists':
    case 'auth/email-already-in-use':
      return refusal(
        t('userSettings:emailAlreadyInUse'),
        t('userSettings:emailAlreadyInUseSubtext'),
      )
    case 'auth/invalid-email':
      return refusal(t('userSettings:InvalidEmail'), t('shared:tryAgain'))
    // A service that guards against guessing tells no more than this.
    case 'auth/invalid-credential':
    case 'auth/wrong-password':
      return refusal(t('userSettings:wrongPw'), t('userSettings:wrongPwSubtext'))
    default:
      return describeOther(error, t('shared:contactToSupport'))
  }
}

export const describePasswordError = (error: unknown): SnackbarOptions => {
  switch (getErrorCode(error)) {
    case 'auth/weak-password':
      return refusal(
        t('userSettings:weakPw'),
        wordsOfService(
          error instanceof Error ? error.message : '',
          t('userSettings:weakPwSubtext'),
        ),
      )
    // A service that guards against guessing tells no more than this.
    case 'auth/invalid-credential':
    case 'auth/wrong-password':
      return refusal(t('userSettings:wrongPw'), t('userSettings:wrongPwSubtext'))
    default:
      return describeOther(error, t('userSettings:tryDifferentPw'))
  }
}
