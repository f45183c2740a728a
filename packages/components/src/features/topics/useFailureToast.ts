import CircleX from 'lucide-react-native/icons/circle-x'
import {Addresses} from '../../config/settings'
import {useFullScreenToast} from '../../ui/overlays/useFullScreenToast'
import {TopicTexts} from './englishTexts'

/** Tells that a topic could not be saved; what was entered is still there. */
export const useFailureToast = () => {
  const showToast = useFullScreenToast()
  return () =>
    showToast({
      Icon: CircleX,
      subtext: TopicTexts.tryAgain(Addresses.support),
      text: TopicTexts.wentWrong,
    })
}
