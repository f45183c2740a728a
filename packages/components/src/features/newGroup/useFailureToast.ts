import {useFullScreenToast} from '../../ui/overlays/useFullScreenToast'
import {NewGroupTexts} from './newGroupTexts'

/** Says that a step could not be saved; what was entered stays. */
export const useFailureToast = () => {
  const showToast = useFullScreenToast()
  return () =>
    showToast({
      icon: 'close-circle',
      subtext: NewGroupTexts.failureHelp,
      text: NewGroupTexts.failure,
    })
}
