import {useSelector, useStore} from 'react-redux'
import {type AuthRootState, selectActiveUserId, selectAuthState} from '@/model/auth/authSelectors'
import type {SnackbarOptions} from '@/ui/overlays/snackbar/snackbarOptions'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'

/** Tells how an upload went, unless the person who began it has signed out meanwhile. */
export const useUploadSnackbar = () => {
  const showSnackbar = useShowSnackbar()
  const store = useStore<AuthRootState>()
  const userId = useSelector(selectActiveUserId)
  return (message: SnackbarOptions) => {
    const state = store.getState()
    const isHere = selectAuthState(state) === 'SIGNED_IN' && selectActiveUserId(state) === userId
    if (isHere) showSnackbar(message)
  }
}
