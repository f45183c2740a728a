import {useNavigation} from '@react-navigation/native'
import {useAfterNextRender} from './useAfterNextRender'
import {useZorviNavigation} from './useZorviNavigation'

/** Closes a form after saving, unless the user has already left it. */
export const useCloseScreen = () => {
  const {goBack} = useZorviNavigation()
  const runAfterNextRender = useAfterNextRender()
  const screen = useNavigation()
  return () =>
    runAfterNextRender(() => {
      if (screen.isFocused()) goBack()
    })
}
