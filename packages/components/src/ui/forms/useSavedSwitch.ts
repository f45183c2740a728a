import {useLayoutEffect, useRef, useState} from 'react'
import {refusalKey} from '@/model/data/calls/refusals'
import {useTranslation} from '@/translations/useTranslation'
import {useSnackbarDispatch} from '@/ui/overlays/snackbar/SnackbarContext'

type Choice = {
  /** What was stored when the choice had been saved: as soon as that moves, it is the newer one. */
  over?: boolean
  value: boolean
}

/**
 * A switch that moves at once and is saved by each flip, one after the other: it ends as it was last
 * pressed. It shows what is stored until somebody flips it, and goes back with a word when the save
 * was refused.
 */
export const useSavedSwitch = (stored: boolean, save: (isOn: boolean) => Promise<unknown>) => {
  const snackbars = useSnackbarDispatch()
  const {t} = useTranslation()
  const [choice, setChoice] = useState<Choice>()
  const isOutdated = choice?.over !== undefined && choice.over !== stored
  if (isOutdated) setChoice(undefined)
  const value = choice && !isOutdated ? choice.value : stored

  const latest = useRef({save, stored})
  useLayoutEffect(() => {
    latest.current = {save, stored}
  })
  const wish = useRef<boolean>(undefined)

  const saveWish = async () => {
    let saved: boolean | undefined
    while (wish.current !== undefined && wish.current !== saved) {
      saved = wish.current
      await latest.current.save(saved)
    }
    return saved ?? latest.current.stored
  }

  const flip = async (isOn: boolean) => {
    const isSaving = wish.current !== undefined
    wish.current = isOn
    setChoice({value: isOn})
    // What was said of an earlier try is over.
    snackbars({type: 'clear'})
    if (isSaving) return
    try {
      const saved = await saveWish()
      setChoice({over: latest.current.stored, value: saved})
    } catch (error) {
      setChoice(undefined)
      snackbars({
        payload: {text: t(refusalKey(error) ?? 'shared:genericErrorShort'), variant: 'danger'},
        type: 'show',
      })
    }
    wish.current = undefined
  }
  return [value, (isOn: boolean) => void flip(isOn)] as const
}
