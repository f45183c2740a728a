import {createContext} from 'react'

type LocationHistory = {currentLocation: string | null; locationLength: number}

/** @public */
export const LastLocationContext = createContext<LocationHistory>({
  currentLocation: null,
  locationLength: 0,
})
