import CircleX from 'lucide-react-native/icons/circle-x'
import {t} from '../../translations/translate'
import {useFullScreenToast} from './useFullScreenToast'

/** Says that something could not be saved; what was entered is still there. */
export const useFailureToast = () => {
  const showToast = useFullScreenToast()
  return () =>
    showToast({
      Icon: CircleX,
      subtext: t('newGroup:tryAgainOrContact'),
      text: t('shared:genericErrorShort'),
    })
}
