import {useAfterNextRender} from './useAfterNextRender'
import {useContinueWhenFocused} from './useContinueWhenFocused'
import {useZorviNavigation} from './useZorviNavigation'

/** Closes a form after saving. If another screen covers the form, it closes on return. */
export const useCloseScreen = () => {
  const {goBack} = useZorviNavigation()
  const runAfterNextRender = useAfterNextRender()
  const continueWhenFocused = useContinueWhenFocused()
  return () => runAfterNextRender(() => continueWhenFocused(goBack))
}
