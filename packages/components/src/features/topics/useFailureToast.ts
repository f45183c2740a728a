import CircleX from 'lucide-react-native/icons/circle-x'
import {useFullScreenToast} from '../../ui/overlays/useFullScreenToast'
import {t} from '../../ui/translations/translate'

/** Tells that a topic could not be saved; what was entered is still there. */
export const useFailureToast = () => {
  const showToast = useFullScreenToast()
  return () =>
    showToast({
      Icon: CircleX,
      subtext: t('newGroup:tryAgainOrContact'),
      text: t('shared:genericErrorShort'),
    })
}
