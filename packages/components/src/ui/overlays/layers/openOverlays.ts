import {createContext, use, useEffect} from 'react'
import {createSharedFlag} from '@/model/store/sharedFlag'

const openWindows = createSharedFlag()
/** Marks a sheet, dialog or modal as open. */
export const useOpenWindowMark = openWindows.useSetFlag

/** Whether any overlay is open. Overlays that open automatically wait until it is false. */
export const useHasOpenWindow = openWindows.useIsSet
export const hasOpenWindow = openWindows.isSet

let sheetChange = -Infinity
const noteSheetChange = () => {
  sheetChange = performance.now()
}

/** Updates the number of sheets that are open inside the surrounding modal; null outside of modals. */
export const CountSheetsContext = createContext<
  ((change: (count: number) => number) => void) | null
>(null)

/** Marks a sheet or dialog as open. */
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

/** When a sheet or dialog last opened or closed, in `performance.now()` time. */
export const lastSheetChange = () => sheetChange
