import {type ReactNode, useEffect, useReducer, useState} from 'react'
import {
  type SnackbarAction,
  SnackbarDispatchContext,
  type SnackbarState,
  SnackbarStateContext,
} from './SnackbarContext'
import {SnackbarController} from './SnackbarController'
import {SnackbarHosts} from './SnackbarHosts'
import type {SnackbarOptions} from './snackbarOptions'
import {useFirebaseSnackbarIntegration} from './useFirebaseSnackbarIntegration'
import {useIsNeeded} from './useIsNeeded'

const defaults: SnackbarOptions = {
  autoDismissTimeoutMs: 7000,
  enabled: true,
  userInteractionId: 'generic-snackbar',
  variant: 'dark',
}

const nothingShown: SnackbarState = {current: null}

const reduceSnackbar = (state: SnackbarState, action: SnackbarAction): SnackbarState => {
  switch (action.type) {
    case 'show':
      return {current: {...defaults, ...action.payload}}
    case 'clear':
      return nothingShown
    default:
      return state
  }
}

/** Holds the one current message card; a new one replaces it at once. */
export function SnackbarProvider({children}: {children: ReactNode}) {
  const [state, dispatch] = useReducer(reduceSnackbar, nothingShown)
  const [hostIds, setHostIds] = useState<readonly string[]>([])
  useFirebaseSnackbarIntegration({dispatch})

  const {current} = state
  const isNeeded = useIsNeeded(current !== null)
  useEffect(() => {
    const delay = current?.autoDismissTimeoutMs
    if (typeof delay !== 'number' || delay < 0) return undefined
    const timer = setTimeout(() => {
      dispatch({type: 'clear'})
      current?.onCompleted?.()
    }, delay)
    return () => clearTimeout(timer)
  }, [current])

  return (
    <SnackbarDispatchContext value={dispatch}>
      <SnackbarStateContext value={state}>
        <SnackbarHosts value={{ids: hostIds, setIds: setHostIds}}>
          {children}
          {isNeeded && <SnackbarController isLowest />}
        </SnackbarHosts>
      </SnackbarStateContext>
    </SnackbarDispatchContext>
  )
}
