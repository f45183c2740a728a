import type {ReactNode} from 'react'
import {useIsFrameDrawn} from './useHasFirstFrame'

/** Renders its children one frame later, so that a new screen's frame appears without delay. */
export const AfterFrame = ({children}: {children: ReactNode}) =>
  useIsFrameDrawn() ? children : null
