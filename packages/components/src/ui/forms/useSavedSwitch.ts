import {useState} from 'react'
import {useShowSnackbar} from '../overlays/useShowSnackbar'
import {useTranslation} from '../translations/useTranslation'

/**
 * A switch that moves at once and is saved by each flip. It shows what is stored until somebody flips
 * it, and goes back with a word when the save was refused.
 */
export const useSavedSwitch = (stored: boolean, save: (isOn: boolean) => Promise<unknown>) => {
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()
  const [chosen, setChosen] = useState<{over: boolean; value: boolean}>()
  // As soon as the stored value moves, it is the newer one.
  const value = chosen && chosen.over === stored ? chosen.value : stored

  const flip = async (isOn: boolean) => {
    const flipped = {over: stored, value: isOn}
    setChosen(flipped)
    try {
      await save(isOn)
    } catch {
      setChosen(current => (current === flipped ? undefined : current))
      showSnackbar({text: t('shared:genericErrorShort'), variant: 'danger'})
    }
  }
  return [value, (isOn: boolean) => void flip(isOn)] as const
}
