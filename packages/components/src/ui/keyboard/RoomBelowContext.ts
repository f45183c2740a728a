import {createContext} from 'react'

/** How far above the window's bottom edge a card ends: a bar in it rises that much less. */
export const RoomBelowContext = createContext(0)
