import {useState} from 'react'

/** How often an overlay has opened. As its portal's key it brings the newest above all others. */
export const useOpenings = (visible: boolean) => {
  const [{count, isOpen}, change] = useState({count: 0, isOpen: false})
  if (visible !== isOpen) change({count: count + Number(visible), isOpen: visible})
  return count
}
