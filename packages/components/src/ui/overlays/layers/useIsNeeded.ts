import {useOpenings} from './useOpenings'

/** False until an overlay first opens: most overlays of a screen never do. */
export const useIsNeeded = (visible: boolean) => useOpenings(visible) > 0
