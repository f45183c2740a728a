import {useDeferredValue} from 'react'

/** False for a screen's first picture: a press is answered with the frame, and the rest comes right after. */
export const useIsFrameDrawn = () => useDeferredValue(true, false)
