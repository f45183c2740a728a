import {createHolds} from '../../model/store/holds'

const openWindows = createHolds()

/** For every sheet, dialog and window of the app. */
export const useOpenWindowMark = openWindows.useHold

/** Whether something lies over the screens: what has time comes when it is closed. */
export const useHasOpenWindow = openWindows.useIsHeld
