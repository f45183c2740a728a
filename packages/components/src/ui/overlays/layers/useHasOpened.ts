import {useOpenCount} from './useOpenCount'

/** False until an overlay first opens: most overlays of a screen never do. */
export const useHasOpened = (visible: boolean) => useOpenCount(visible) > 0
