import {refusalKey} from '@/model/data/calls/refusals'
import {copyText} from '@/model/device/copyText'
import {t} from '@/translations/translate'
import {useShowSnackbar} from './useShowSnackbar'

/** Copies a text and shows an error if that fails. Resolves to whether it has worked. */
export const useCopyText = () => {
  const showSnackbar = useShowSnackbar()
  return async (text: Promise<string> | string) => {
    try {
      await copyText(text)
      return true
    } catch (error) {
      showSnackbar({text: t(refusalKey(error) ?? 'shared:copyFailed'), variant: 'danger'})
      return false
    }
  }
}
