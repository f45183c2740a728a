import {useNavigation} from '@react-navigation/native'
import {useOnceDrawn} from './useOnceDrawn'
import {useZorviNavigation} from './useZorviNavigation'

/** Goes back from a form that is saved, unless the person has left it during the save. */
export const useCloseScreen = () => {
  const {goBack} = useZorviNavigation()
  const onceDrawn = useOnceDrawn()
  const screen = useNavigation()
  return () =>
    onceDrawn(() => {
      if (screen.isFocused()) goBack()
    })
}
