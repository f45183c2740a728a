import {createContext, type Dispatch, useContext} from 'react'
import type {SnackbarOptions} from './snackbarOptions'

export type SnackbarState = {current: SnackbarOptions | null}
export type SnackbarAction =
  | {payload: SnackbarOptions; type: 'show'}
  | {type: 'clear'}
  /** Clears the snackbar if it shows an error. */
  | {type: 'clearFailure'}

export const SnackbarStateContext = createContext<SnackbarState | null>(null)
export const SnackbarDispatchContext = createContext<Dispatch<SnackbarAction> | null>(null)

export const useSnackbarState = () => {
  const state = useContext(SnackbarStateContext)
  if (!state) {
    throw new Error('useSnackbarState must be called in a component rooted by <SnackbarContext />')
  }
  return state
}

export const useSnackbarDispatch = () => {
  const dispatch = useContext(SnackbarDispatchContext)
  if (!dispatch) {
    throw new Error(
      'useSnackbarDispatch must be called in a component rooted by <SnackbarContext />',
    )
  }
  return dispatch
}
