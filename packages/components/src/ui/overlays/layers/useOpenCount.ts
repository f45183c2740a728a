import {useState} from 'react'

/** How often an overlay has opened. Used as the portal's key, so that the latest overlay is on top. */
export const useOpenCount = (visible: boolean) => {
  const [{count, isOpen}, change] = useState({count: 0, isOpen: false})
  if (visible !== isOpen) change({count: count + Number(visible), isOpen: visible})
  return count
}
