import CircleAlert from 'lucide-react-native/icons/circle-alert'
import type {RefObject} from 'react'
import type {HostInstance} from 'react-native'
import {useShowSnackbar} from '../../../ui/overlays/useShowSnackbar'
import {useTranslation} from '../../../ui/translations/useTranslation'

/** Tells that something failed, until the person closes it, and leaves `buttons` free to press. */
export const useShowJoinError = (buttons?: RefObject<HostInstance | null>) => {
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()
  return (testID?: string) =>
    showSnackbar({
      anchorRef: buttons,
      autoDismissTimeoutMs: null,
      header: t('shared:genericErrorShort'),
      Icon: CircleAlert,
      testID,
      text: t('shared:contactToSupport'),
      variant: 'danger',
    })
}
