import * as Clipboard from 'expo-clipboard'
import CircleCheck from 'lucide-react-native/icons/circle-check'
import {useFullScreenToast} from '@/ui/overlays/useFullScreenToast'

export const useCopyWithToast = () => {
  const showToast = useFullScreenToast()
  return async (copied: string, text: string) => {
    await Clipboard.setStringAsync(copied)
    showToast({Icon: CircleCheck, text})
  }
}
