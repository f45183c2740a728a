import {useDeferredValue} from 'react'

/** False during a screen's first render, so that its frame appears without delay; then true. */
export const useHasFirstFrame = () => useDeferredValue(true, false)
