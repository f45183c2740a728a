import type {ReactNode} from 'react'

/** On iOS and Android, React Native's Modal resets this context itself. */
export const ResetListContext = ({children}: {children: ReactNode}) => children
