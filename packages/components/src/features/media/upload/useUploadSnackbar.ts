import {useSelector, useStore} from 'react-redux'
import {type AuthRootState, selectActiveUserId, selectAuthState} from '@/model/auth/authSelectors'
import type {SnackbarOptions} from '@/ui/overlays/snackbar/snackbarOptions'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'

/**
 * Returns a function that shows a snackbar about an upload, unless the user has signed out since it
 * started.
 */
export const useUploadSnackbar = () => {
  const showSnackbar = useShowSnackbar()
  const store = useStore<AuthRootState>()
  const userId = useSelector(selectActiveUserId)
  return (message: SnackbarOptions) => {
    const state = store.getState()
    const isSameUser =
      selectAuthState(state) === 'SIGNED_IN' && selectActiveUserId(state) === userId
    if (isSameUser) showSnackbar(message)
  }
}
