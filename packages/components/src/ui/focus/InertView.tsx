import {useLayoutEffect, useRef} from 'react'
import {type HostInstance, View, type ViewProps} from 'react-native'

/** Holds what may be in view beside the screen, where neither keyboard nor screen reader goes. */
export function InertView({isInert, ...props}: Omit<ViewProps, 'ref'> & {isInert: boolean}) {
  const view = useRef<HostInstance>(null)
  useLayoutEffect(() => {
    const element: unknown = view.current
    // Phones know `aria-hidden` alone, and have no keyboard to lead astray.
    if (typeof HTMLElement !== 'undefined' && element instanceof HTMLElement) {
      element.inert = isInert
    }
  }, [isInert])
  return <View {...props} aria-hidden={isInert} ref={view} />
}
