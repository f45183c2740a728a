import type {ReactNode} from 'react'
import {useHasFirstFrame} from './useHasFirstFrame'

/** Renders its children one frame later, so that a new screen's frame appears without delay. */
export const AfterFirstFrame = ({children}: {children: ReactNode}) =>
  useHasFirstFrame() ? children : null
