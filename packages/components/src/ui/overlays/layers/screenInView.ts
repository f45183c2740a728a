import {createContext} from 'react'

/** Whether the screen around is the open one; what belongs to no screen is always in view. */
export const ScreenInViewContext = createContext(true)
