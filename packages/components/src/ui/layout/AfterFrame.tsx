import type {ReactNode} from 'react'
import {useIsFrameDrawn} from './useIsFrameDrawn'

/** For what a screen shows: drawn right after its frame, with which the press is answered. */
export const AfterFrame = ({children}: {children: ReactNode}) =>
  useIsFrameDrawn() ? children : null
