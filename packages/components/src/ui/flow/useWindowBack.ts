import {useCloseOnBack} from '@/ui/overlays/useCloseOnBack'
import {useStepPlace} from './useStepPlace'

/**
 * For the steps of a flow that fills a window: the system's back button leads one step back, as the arrow
 * above the step does. Without an arrow, and from the first step, it closes the window.
 */
export function useWindowBack(
  screen: string,
  {backDisabled = false, locked = false}: {backDisabled?: boolean; locked?: boolean},
) {
  const {hasWayBack, onBack} = useStepPlace(screen)
  useCloseOnBack(hasWayBack && !backDisabled, () => {
    if (!locked) onBack()
  })
}
