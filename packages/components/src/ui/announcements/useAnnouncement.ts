import {useEffect} from 'react'
import {announce} from './announce'

/** Reads a text aloud when it appears, and removes it from the live region when it no longer applies. */
export const useAnnouncement = (message: string) => {
  useEffect(() => (message ? announce(message) : undefined), [message])
}
