import {createContext} from 'react'

/** False while the window around is still on its way in: no field in it can take the focus yet. */
export const WindowArrivalContext = createContext(true)
