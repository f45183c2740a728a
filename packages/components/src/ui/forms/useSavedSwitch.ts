import {useState} from 'react'
import {useSnackbarDispatch} from '../overlays/SnackbarContext'
import {useTranslation} from '../../translations/useTranslation'

/**
 * A switch that moves at once and is saved by each flip. It shows what is stored until somebody flips
 * it, and goes back with a word when the save was refused.
 */
export const useSavedSwitch = (stored: boolean, save: (isOn: boolean) => Promise<unknown>) => {
  const snackbars = useSnackbarDispatch()
  const {t} = useTranslation()
  const [chosen, setChosen] = useState<{over: boolean; value: boolean}>()
  // As soon as the stored value moves it is the newer one, also when it moves back later.
  const isOutdated = chosen !== undefined && chosen.over !== stored
  if (isOutdated) setChosen(undefined)
  const value = chosen && !isOutdated ? chosen.value : stored

  const flip = async (isOn: boolean) => {
    const flipped = {over: stored, value: isOn}
    setChosen(flipped)
    // What was said of an earlier try is over.
    snackbars({type: 'clear'})
    try {
      await save(isOn)
    } catch {
      setChosen(current => (current === flipped ? undefined : current))
      snackbars({
        payload: {text: t('shared:genericErrorShort'), variant: 'danger'},
        type: 'show',
      })
    }
  }
  return [value, (isOn: boolean) => void flip(isOn)] as const
}
