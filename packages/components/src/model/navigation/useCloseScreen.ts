import {useNavigation} from '@react-navigation/native'
import {useAfterNextRender} from './useOnceDrawn'
import {useZorviNavigation} from './useZorviNavigation'

/** Goes back from a form that is saved, unless the person has left it during the save. */
export const useCloseScreen = () => {
  const {goBack} = useZorviNavigation()
  const onceDrawn = useAfterNextRender()
  const screen = useNavigation()
  return () =>
    onceDrawn(() => {
      if (screen.isFocused()) goBack()
    })
}
