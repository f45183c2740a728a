import {createContext, use, useEffect} from 'react'
import {createSharedFlag} from '@/model/store/sharedFlag'

const openWindows = createSharedFlag()
/** Marks a sheet, dialog or modal as open. */
export const useMarkOverlayOpen = openWindows.useSetFlag

/** Whether any overlay is open. Overlays that open automatically wait until it is false. */
export const useHasOpenOverlay = openWindows.useIsSet
export const hasOpenOverlay = openWindows.isSet

let sheetChange = -Infinity
const noteSheetChange = () => {
  sheetChange = performance.now()
}

/** Updates the number of sheets that are open inside the surrounding modal; null outside of modals. */
export const SheetCountContext = createContext<
  ((change: (count: number) => number) => void) | null
>(null)

/** Marks a sheet or dialog as open. */
export const useMarkSheetOpen = (isOpen: boolean) => {
  useMarkOverlayOpen(isOpen)
  const count = use(SheetCountContext)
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
