import {useOpenings} from './useOpenings'

/** False until an overlay first opens: most of a screen's overlays never do. */
export const useIsNeeded = (visible: boolean) => useOpenings(visible) > 0
