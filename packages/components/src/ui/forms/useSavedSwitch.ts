import {useLayoutEffect, useRef, useState} from 'react'
import {refusalKey} from '@/model/data/calls/refusals'
import {useTranslation} from '@/translations/useTranslation'
import {useSnackbarDispatch} from '@/ui/overlays/snackbar/SnackbarContext'

type Choice = {
  /** The stored value when the choice had been saved. If it changes after that, it is newer. */
  storedWhenSaved?: boolean
  value: boolean
}

/**
 * State of a switch that moves immediately and saves each change. Saves run one after the other, so the last
 * choice wins. If saving fails, the switch moves back and an error shows.
 */
export const useSavedSwitch = (stored: boolean, save: (isOn: boolean) => Promise<unknown>) => {
  const dispatchSnackbar = useSnackbarDispatch()
  const {t} = useTranslation()
  const [choice, setChoice] = useState<Choice>()
  const isOutdated = choice?.storedWhenSaved !== undefined && choice.storedWhenSaved !== stored
  if (isOutdated) setChoice(undefined)
  const value = choice && !isOutdated ? choice.value : stored

  const latest = useRef({save, stored})
  useLayoutEffect(() => {
    latest.current = {save, stored}
  })
  const wantedValue = useRef<boolean>(undefined)

  const saveWantedValue = async () => {
    let saved: boolean | undefined
    while (wantedValue.current !== undefined && wantedValue.current !== saved) {
      saved = wantedValue.current
      await latest.current.save(saved)
    }
    return saved ?? latest.current.stored
  }

  const flip = async (isOn: boolean) => {
    const isSaving = wantedValue.current !== undefined
    wantedValue.current = isOn
    setChoice({value: isOn})
    // Clears the error of an earlier attempt.
    dispatchSnackbar({type: 'clear'})
    if (isSaving) return
    try {
      const saved = await saveWantedValue()
      setChoice({storedWhenSaved: latest.current.stored, value: saved})
    } catch (error) {
      setChoice(undefined)
      dispatchSnackbar({
        payload: {text: t(refusalKey(error) ?? 'shared:genericErrorShort'), variant: 'danger'},
        type: 'show',
      })
    }
    wantedValue.current = undefined
  }
  return [value, (isOn: boolean) => void flip(isOn)] as const
}
