import CircleAlert from 'lucide-react-native/icons/circle-alert'
import {useShowSnackbar} from '../../../ui/overlays/useShowSnackbar'
import {useTranslation} from '../../../ui/translations/useTranslation'

/** Tells that something failed, until the person closes it. */
export const useShowJoinError = () => {
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()
  return (testID?: string) =>
    showSnackbar({
      autoDismissTimeoutMs: null,
      header: t('shared:genericErrorShort'),
      Icon: CircleAlert,
      testID,
      text: t('shared:contactToSupport'),
      variant: 'danger',
    })
}
