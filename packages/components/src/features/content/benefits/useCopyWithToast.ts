import CircleCheck from 'lucide-react-native/icons/circle-check'
import {useCopyText} from '@/ui/overlays/snackbar/useCopyText'
import {useFullScreenToast} from '@/ui/overlays/useFullScreenToast'

export const useCopyWithToast = () => {
  const copyText = useCopyText()
  const showToast = useFullScreenToast()
  return async (copied: string, text: string) => {
    if (await copyText(copied)) showToast({Icon: CircleCheck, text})
  }
}
