import {useLayoutEffect, useRef} from 'react'
import {type HostInstance, Platform} from 'react-native'
import {usePress} from './usePress'

type BusyPress = {
  busy: boolean
  disabled: boolean
  guard?: (act: () => void) => void
  onPress?: () => void
}

/**
 * Props for the Pressable of a button with a busy state. Browsers remove the focus from a disabled button, so
 * on the web a busy one only sets `aria-disabled` and ignores presses.
 */
export const useBusyPress = ({busy, disabled, guard, onPress}: BusyPress) => {
  const press = usePress(onPress && (() => onPress()), guard)
  const button = useRef<HostInstance>(null)
  const isInactive = disabled || busy
  const isDisabled = isInactive && !(busy && Platform.OS === 'web')

  useLayoutEffect(() => {
    if (Platform.OS !== 'web') return
    const element: unknown = button.current
    if (element instanceof HTMLElement) element.ariaDisabled = isInactive ? 'true' : null
  }, [isInactive])

  return {
    'aria-busy': busy,
    'aria-disabled': isDisabled,
    disabled: isDisabled,
    onPress: busy ? undefined : press,
    ref: button,
    role: 'button',
  } as const
}
