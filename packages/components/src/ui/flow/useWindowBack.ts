import {useHardwareBack} from '@/ui/overlays/useHardwareBack'
import {useStepPlace} from './useStepPlace'

/**
 * For the steps of a flow that fills a window: the phone's back button leads one step back, as the arrow
 * above the step does. Without an arrow, and from the first step, it closes the window.
 */
export function useWindowBack(
  screen: string,
  {backDisabled = false, locked = false}: {backDisabled?: boolean; locked?: boolean},
) {
  const {hasWayBack, onBack} = useStepPlace(screen)
  useHardwareBack(hasWayBack && !backDisabled, () => {
    if (!locked) onBack()
  })
}
