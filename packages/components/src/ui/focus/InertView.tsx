import {useLayoutEffect, useRef} from 'react'
import {type HostInstance, View, type ViewProps} from 'react-native'

/** Content that is visible but can't be reached by keyboard or screen reader while `isInert`. */
export function InertView({isInert, ...props}: Omit<ViewProps, 'ref'> & {isInert: boolean}) {
  const view = useRef<HostInstance>(null)
  useLayoutEffect(() => {
    const element: unknown = view.current
    // `inert` only exists in browsers; iOS and Android use `aria-hidden`.
    if (typeof HTMLElement !== 'undefined' && element instanceof HTMLElement) {
      element.inert = isInert
    }
  }, [isInert])
  return <View {...props} aria-hidden={isInert} ref={view} />
}
