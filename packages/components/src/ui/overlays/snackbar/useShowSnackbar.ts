import {useCallback} from 'react'
import {useSnackbarDispatch} from './SnackbarContext'
import type {SnackbarOptions} from './snackbarOptions'

export const useShowSnackbar = () => {
  const dispatch = useSnackbarDispatch()
  return useCallback((payload: SnackbarOptions) => dispatch({payload, type: 'show'}), [dispatch])
}
