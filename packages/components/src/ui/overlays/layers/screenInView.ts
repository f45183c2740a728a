import {createContext} from 'react'

/** Whether the surrounding screen is focused. True outside of screens. */
export const ScreenInViewContext = createContext(true)
