import {type RefObject, useContext, useEffect, useState} from 'react'
import {Platform, type TextInputInstance} from 'react-native'
import {ModalContext} from '@/ui/overlays/layers/modalContext'

/**
 * Returns the value for a field's `autoFocus`. In a modal on Android, a field that is focused before the
 * modal has opened gets no keyboard, so it is focused afterwards.
 */
export const useAutoFocus = (
  isWanted: boolean | undefined,
  field: RefObject<TextInputInstance | null>,
) => {
  const isArriving = useContext(ModalContext)?.hasOpened === false
  const [waits] = useState(isWanted && isArriving && Platform.OS === 'android')
  useEffect(() => {
    if (waits && !isArriving) field.current?.focus()
  }, [field, isArriving, waits])
  return isWanted && !waits
}
