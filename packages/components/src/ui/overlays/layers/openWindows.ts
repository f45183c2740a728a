import {useEffect} from 'react'
import {createHolds} from '@/model/store/holds'

const openWindows = createHolds()
/** For every sheet, dialog and window of the app. */
export const useOpenWindowMark = openWindows.useHold

/** Whether something lies over the screens: what has time comes when it is closed. */
export const useHasOpenWindow = openWindows.useIsHeld

let sheetChange = -Infinity
const noteSheetChange = () => {
  sheetChange = performance.now()
}

/** For sheets and dialogs, which ask something in the middle of a screen. */
export const useOpenSheetMark = (isOpen: boolean) => {
  useOpenWindowMark(isOpen)
  useEffect(() => {
    if (!isOpen) return undefined
    noteSheetChange()
    return noteSheetChange
  }, [isOpen])
}

/** When one of them was last opened or closed, on the clock of `performance`. */
export const lastSheetChange = () => sheetChange
