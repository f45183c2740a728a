import {useCloseOnBack} from '@/ui/overlays/useCloseOnBack'
import {useStepPlace} from './useStepPosition'

/**
 * For steps of a full-screen flow: the system's back button returns to the previous step like the arrow in
 * the top bar. On the first step, and on steps without an arrow, it closes the flow.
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
