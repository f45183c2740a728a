import {Addresses} from '../../config/settings'
import {useFullScreenToast} from '../../ui/overlays/useFullScreenToast'
import {TopicTexts} from './englishTexts'

/** Tells that a topic could not be saved; what was entered is still there. */
export const useFailureToast = () => {
  const showToast = useFullScreenToast()
  return () =>
    showToast({
      icon: 'close-circle',
      subtext: TopicTexts.tryAgain(Addresses.support),
      text: TopicTexts.wentWrong,
    })
}
