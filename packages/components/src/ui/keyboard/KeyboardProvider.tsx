import type {ReactNode} from 'react'

/** A browser moves its page out of the keyboard's way by itself. */
export const KeyboardProvider = ({children}: {children: ReactNode}) => children
