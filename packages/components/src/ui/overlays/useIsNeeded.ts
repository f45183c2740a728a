import {useState} from 'react'

/** False until an overlay first opens: most of a screen's overlays never do. */
export const useIsNeeded = (visible: boolean) => {
  const [isNeeded, setIsNeeded] = useState(visible)
  if (visible && !isNeeded) setIsNeeded(true)
  return isNeeded || visible
}
