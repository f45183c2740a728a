import {useEffect, useEffectEvent} from 'react'
import {Platform} from 'react-native'
import {answerEscape} from './encloseFocus'

/** While on, the Escape key of a browser does this and nothing behind hears of it. */
export const useEscape = (isOn: boolean, onEscape: () => void) => {
  const handleEscape = useEffectEvent(onEscape)
  useEffect(
    () => (isOn && Platform.OS === 'web' ? answerEscape(() => handleEscape()) : undefined),
    [isOn],
  )
}
