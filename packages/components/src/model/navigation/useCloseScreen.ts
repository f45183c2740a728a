import {useNavigation} from '@react-navigation/native'
import {useZorviNavigation} from './useZorviNavigation'

/** Goes back from a form that is saved, unless the person has left it during the save. */
export const useCloseScreen = () => {
  const {goBack} = useZorviNavigation()
  const screen = useNavigation()
  return () => {
    // Once nothing asks about unsaved changes any more.
    setTimeout(() => {
      if (screen.isFocused()) goBack()
    }, 0)
  }
}
