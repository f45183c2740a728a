import type {ReactNode} from 'react'

/** A phone's windows see to it that their lists scroll. */
export const OwnScrolling = ({children}: {children: ReactNode}) => children
