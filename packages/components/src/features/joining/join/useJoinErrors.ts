import CircleAlert from 'lucide-react-native/icons/circle-alert'
import type {RefObject} from 'react'
import type {HostInstance} from 'react-native'
import {useSnackbarDispatch} from '../../../ui/overlays/SnackbarContext'
import {useTranslation} from '../../../translations/useTranslation'

/** Tells that something failed, until the next attempt, and leaves `buttons` free to press. */
export const useJoinErrors = (buttons?: RefObject<HostInstance | null>) => {
  const dispatch = useSnackbarDispatch()
  const {t} = useTranslation()
  return {
    clearError: () => dispatch({type: 'clear'}),
    showError: (testID?: string) =>
      dispatch({
        payload: {
          anchorRef: buttons,
          autoDismissTimeoutMs: null,
          header: t('shared:genericErrorShort'),
          Icon: CircleAlert,
          testID,
          text: t('shared:contactToSupport'),
          variant: 'danger',
        },
        type: 'show',
      }),
  }
}
