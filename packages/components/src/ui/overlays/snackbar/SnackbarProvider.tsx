import {
  type ReactNode,
  type RefObject,
  useCallback,
  useContext,
  useEffect,
  useReducer,
  useRef,
  useState,
} from 'react'
import type {HostInstance} from 'react-native'
import {lastPressedControl, onPresses} from '@/ui/buttons/usePress'
import {isShownByUpdatePrompt} from '../isShownByUpdatePrompt'
import {useHasOpened} from '../layers/useHasOpened'
import {OverlayPortal} from '../OverlayPortal'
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
    case 'clearFailure':
      return state.current?.variant === 'danger' ? nothingShown : state
    default:
      return state
  }
}

type SnackbarProviderProps = {
  children: ReactNode
  /** The sheet around the children: the snackbar appears above it. */
  sheet?: RefObject<HostInstance | null>
}

/** Holds the current snackbar. A new one replaces it immediately. */
export function SnackbarProvider({children, sheet}: SnackbarProviderProps) {
  const [state, dispatch] = useReducer(reduceSnackbar, nothingShown)
  const [hostIds, setHostIds] = useState<readonly string[]>([])
  useFirebaseSnackbarIntegration({dispatch})
  const isClosed = useRef(false)
  useEffect(() => {
    isClosed.current = false
    return () => {
      isClosed.current = true
    }
  }, [])
  const dispatchOutside = useContext(SnackbarDispatchContext)
  const dispatchUnlessPrompted = useCallback(
    (action: SnackbarAction) => {
      if (action.type === 'show' && isShownByUpdatePrompt(action.payload.text)) return
      // A request may finish after its sheet has closed. The screen behind then shows the result.
      if (!isClosed.current) dispatch(action)
      else if (action.type === 'show') dispatchOutside?.(action)
    },
    [dispatchOutside],
  )

  // An error is cleared when the user presses the button again that caused it. Other buttons don't clear it.
  const failedControl = useRef('')
  useEffect(() => {
    failedControl.current = lastPressedControl()
  }, [state])
  useEffect(
    () =>
      onPresses(() => {
        if (lastPressedControl() === failedControl.current) dispatch({type: 'clearFailure'})
      }),
    [],
  )

  const {current} = state
  const hasOpened = useHasOpened(current !== null)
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
    <SnackbarDispatchContext value={dispatchUnlessPrompted}>
      <SnackbarStateContext value={state}>
        <SnackbarHosts value={{ids: hostIds, setIds: setHostIds}}>
          {children}
          {hasOpened && !sheet && <SnackbarController isLowest />}
          {hasOpened && sheet && (
            <OverlayPortal>
              <SnackbarController isLowest sheet={sheet} />
            </OverlayPortal>
          )}
        </SnackbarHosts>
      </SnackbarStateContext>
    </SnackbarDispatchContext>
  )
}
