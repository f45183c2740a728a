import {createContext, type ReactNode} from 'react'

/**
 * Overlays are drawn outside the tree of the screen that places them. A provider whose value
 * their content needs as well puts a function here that wraps the content in it again.
 */
export const OverlayContexts = createContext<(content: ReactNode) => ReactNode>(content => content)
