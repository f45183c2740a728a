import {useEffect} from 'react'
import {createHolds} from '../../model/store/holds'

const openWindows = createHolds()
let lastChange = -Infinity
const noteChange = () => {
  lastChange = performance.now()
}

/** For every sheet, dialog and window of the app. */
export const useOpenWindowMark = (isOpen: boolean) => {
  openWindows.useHold(isOpen)
  useEffect(() => {
    if (!isOpen) return undefined
    noteChange()
    return noteChange
  }, [isOpen])
}

/** Whether something lies over the screens: what has time comes when it is closed. */
export const useHasOpenWindow = openWindows.useIsHeld

/** When one was last opened or closed, on the clock of `performance`. */
export const lastWindowChange = () => lastChange
