import {useEffect} from 'react'
import {announce} from './announce'

/** Reads a text aloud as soon as it is there; nobody finds it later, when it is no longer true. */
export const useAnnouncement = (message: string) => {
  useEffect(() => (message ? announce(message) : undefined), [message])
}
