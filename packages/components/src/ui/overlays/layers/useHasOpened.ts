import {useOpenings} from './useOpenCount'

/** False until an overlay first opens: most overlays of a screen never do. */
export const useIsNeeded = (visible: boolean) => useOpenings(visible) > 0
