import CircleX from 'lucide-react-native/icons/circle-x'
import {refusalKey} from '@/model/data/calls/refusals'
import {t} from '@/translations/translate'
import {useFullScreenToast} from './useFullScreenToast'

/** Says that something could not be saved, and whether to try again; what was entered is still there. */
export const useFailureToast = () => {
  const showToast = useFullScreenToast()
  return (error: unknown) => {
    const refusal = refusalKey(error)
    // A reason says what to do now: it stays until it is tapped.
    showToast(
      refusal
        ? {Icon: CircleX, autoDismiss: false, text: t(refusal)}
        : {
            Icon: CircleX,
            subtext: t('newGroup:tryAgainOrContact'),
            text: t('shared:genericErrorShort'),
          },
    )
  }
}
