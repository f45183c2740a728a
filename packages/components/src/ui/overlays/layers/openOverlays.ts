import {createContext, use, useEffect} from 'react'
import {createSharedFlag} from '@/model/store/sharedFlag'
import {AboveScreensContext} from './AboveScreens'

const openOverlays = createSharedFlag()
const overlaysInFront = createSharedFlag()

/** Marks a sheet, dialog or modal as open. Android hides modals together with their screen: not `isInFront`. */
export const useMarkOverlayOpen = (isOpen: boolean, isInFront = isOpen) => {
  openOverlays.useSetFlag(isOpen)
  overlaysInFront.useSetFlag(isInFront)
}

/** Whether any overlay is open. Overlays that open automatically wait until it is false. */
export const useHasOpenOverlay = openOverlays.useIsSet
export const hasOpenOverlay = openOverlays.isSet

/** Whether an overlay covers the open screen. */
export const useHasOverlayInFront = overlaysInFront.useIsSet

let sheetChange = -Infinity
const storeSheetChange = () => {
  sheetChange = performance.now()
}

/** Updates the number of sheets that are open inside the surrounding modal; null outside of modals. */
export const SheetCountContext = createContext<
  ((change: (count: number) => number) => void) | null
>(null)

/** Marks a sheet or dialog as open. */
export const useMarkSheetOpen = (isOpen: boolean) => {
  const count = use(SheetCountContext)
  const isAboveScreens = use(AboveScreensContext)
  // Other sheets inside a modal are in front if the modal is.
  useMarkOverlayOpen(isOpen, isOpen && (isAboveScreens || !count))
  useEffect(() => {
    if (!isOpen || !count) return undefined
    count(open => open + 1)
    return () => count(open => open - 1)
  }, [count, isOpen])
  useEffect(() => {
    if (!isOpen) return undefined
    storeSheetChange()
    return storeSheetChange
  }, [isOpen])
}

/** When a sheet or dialog last opened or closed, in `performance.now()` time. */
export const lastSheetChange = () => sheetChange
