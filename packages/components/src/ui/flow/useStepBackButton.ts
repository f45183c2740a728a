import {useCloseOnBack} from '@/ui/overlays/useCloseOnBack'
import {useStepPosition} from './useStepPosition'

/**
 * For steps of a full-screen flow: the system's back button returns to the previous step like the arrow in
 * the top bar. On the first step, and on steps without an arrow, it closes the flow.
 */
export function useStepBackButton(
  screen: string,
  {backDisabled = false, locked = false}: {backDisabled?: boolean; locked?: boolean},
) {
  const {hasPreviousStep, onBack} = useStepPosition(screen)
  useCloseOnBack(hasPreviousStep && !backDisabled, () => {
    if (!locked) onBack()
  })
}
