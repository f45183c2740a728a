import CircleX from 'lucide-react-native/icons/circle-x'
import {refusalKey} from '@/model/data/calls/refusals'
import {t} from '@/translations/translate'
import {useFullScreenToast} from './useFullScreenToast'

/** Shows a toast saying that saving has failed. The form keeps its input. */
export const useFailureToast = () => {
  const showToast = useFullScreenToast()
  return (error: unknown) => {
    const refusal = refusalKey(error)
    // Errors with a known reason tell the user what to do, so they stay until tapped.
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
