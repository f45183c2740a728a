import type {ReactNode} from 'react'

/** Browsers keep the focused field above the keyboard themselves. */
export const KeyboardProvider = ({children}: {children: ReactNode}) => children
