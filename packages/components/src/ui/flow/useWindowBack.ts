import {useContext} from 'react'
import {useHardwareBack} from '../overlays/useHardwareBack'
import {GandroContext} from './GandroContext'

/**
 * For the steps of a flow that fills a window: the phone's back button leads one step back, as the arrow
 * above the step does. Without an arrow, and from the first step, it closes the window.
 */
export function useWindowBack(
  screen: string,
  {backDisabled = false, locked = false}: {backDisabled?: boolean; locked?: boolean},
) {
  const {activeColumn, columns, onBack} = useContext(GandroContext)
  const isActive = columns[activeColumn]?.screenName === screen
  useHardwareBack(isActive && activeColumn > 0 && !backDisabled, () => {
    if (!locked) onBack()
  })
}
