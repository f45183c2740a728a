import {useEffect, useEffectEvent} from 'react'
import {Platform} from 'react-native'
import {addEscapeHandler} from './trapFocus'

/** While enabled, Escape calls `onEscape` and isn't passed on to the layers behind. Web only. */
export const useEscape = (isOn: boolean, onEscape: () => void) => {
  const handleEscape = useEffectEvent(onEscape)
  useEffect(
    () => (isOn && Platform.OS === 'web' ? addEscapeHandler(() => handleEscape()) : undefined),
    [isOn],
  )
}
