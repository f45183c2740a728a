import {useEffect} from 'react'
import {announce} from './announce'

/** Reads a text aloud as soon as it is there. */
export const useAnnouncement = (message: string) => {
  useEffect(() => {
    if (message) announce(message)
  }, [message])
}
