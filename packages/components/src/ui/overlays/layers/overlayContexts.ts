import {createContext, type ReactNode} from 'react'

/**
 * Overlays are rendered outside the React tree of their screen. A provider that their content needs too
 * extends this function, which wraps the content in the provider again.
 */
export const OverlayContexts = createContext<(content: ReactNode) => ReactNode>(content => content)
