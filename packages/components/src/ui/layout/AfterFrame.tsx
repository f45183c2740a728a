import {type ReactNode, useDeferredValue} from 'react'

/** For what a screen shows: drawn right after its frame, with which the press is answered. */
export const AfterFrame = ({children}: {children: ReactNode}) =>
  useDeferredValue(true, false) ? children : null
