import {createContext} from 'react'

/**
 * Distance between the bottom of a card and the bottom of the window. A `KeyboardBar` inside the card moves
 * up by that much less.
 */
export const SpaceBelowContext = createContext(0)
