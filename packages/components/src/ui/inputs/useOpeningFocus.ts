import {type RefObject, useContext, useEffect, useState} from 'react'
import {Platform, type TextInputInstance} from 'react-native'
import {WindowContext} from '@/ui/overlays/layers/windowContext'

/**
 * For a field with `autoFocus`: answers whether it can take the focus as it is drawn. An Android window
 * has none to give until it stands, and its field would stay without a keyboard; there it comes then.
 */
export const useOpeningFocus = (
  isWanted: boolean | undefined,
  field: RefObject<TextInputInstance | null>,
) => {
  const isArriving = useContext(WindowContext)?.hasArrived === false
  const [waits] = useState(isWanted && isArriving && Platform.OS === 'android')
  useEffect(() => {
    if (waits && !isArriving) field.current?.focus()
  }, [field, isArriving, waits])
  return isWanted && !waits
}
