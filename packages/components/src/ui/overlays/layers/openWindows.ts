import {createContext, use, useEffect} from 'react'
import {createHolds} from '@/model/store/holds'

const openWindows = createHolds()
/** For every sheet, dialog and window of the app. */
export const useOpenWindowMark = openWindows.useHold

/** Whether something lies over the screens: what has time comes when it is closed. */
export const useHasOpenWindow = openWindows.useIsHeld
export const hasOpenWindow = openWindows.isHeld

let sheetChange = -Infinity
const noteSheetChange = () => {
  sheetChange = performance.now()
}

/** Tells the window around how many sheets lie over what it shows; null on a screen. */
export const CountSheetsContext = createContext<
  ((change: (count: number) => number) => void) | null
>(null)

/** For sheets and dialogs, which ask something in the middle of a screen. */
export const useOpenSheetMark = (isOpen: boolean) => {
  useOpenWindowMark(isOpen)
  const count = use(CountSheetsContext)
  useEffect(() => {
    if (!isOpen || !count) return undefined
    count(open => open + 1)
    return () => count(open => open - 1)
  }, [count, isOpen])
  useEffect(() => {
    if (!isOpen) return undefined
    noteSheetChange()
    return noteSheetChange
  }, [isOpen])
}

/** When one of them was last opened or closed, on the clock of `performance`. */
export const lastSheetChange = () => sheetChange
