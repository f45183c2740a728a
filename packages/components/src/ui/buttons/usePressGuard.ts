import debounce from 'es-toolkit/compat/debounce'
import {useEffect, useState} from 'react'

const createGuard = () =>
  debounce((action?: () => void) => action?.(), 1000, {
    leading: true,
    maxWait: 2000,
    trailing: false,
  })

/**
 * Runs the first of several quick presses at once and drops the others; steady tapping gets
 * through every two seconds.
 */
export const usePressGuard = (onPress: (() => void) | undefined, enabled = true) => {
  const [guard] = useState(createGuard)
  useEffect(() => guard.cancel, [guard])
  return enabled ? () => guard(onPress) : onPress
}
