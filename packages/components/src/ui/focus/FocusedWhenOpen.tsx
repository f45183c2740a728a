import {type ReactNode, useEffect, useRef} from 'react'
import {type HostInstance, type StyleProp, View, type ViewStyle} from 'react-native'
import {followTitle} from '@/ui/layout/header/followTitle'
import {isSeen} from './isSeen'

type FocusedWhenOpenProps = {
  children: ReactNode
  /** Whether it is the page's main part, by whose heading the page is named. */
  isMain?: boolean
  isOpen: boolean
  style?: StyleProp<ViewStyle>
}

/**
 * What opens gets the keyboard's focus, or it would stay where nobody sees it any more. Whoever
 * comes back goes on at the control that they left.
 */
export function FocusedWhenOpen({children, isMain = false, isOpen, style}: FocusedWhenOpenProps) {
  const frame = useRef<HostInstance>(null)
  const leftAt = useRef<unknown>(null)

  useEffect(() => {
    const element: unknown = frame.current
    // Tests draw without a browser.
    if (!isOpen || typeof HTMLElement === 'undefined' || !(element instanceof HTMLElement)) {
      return undefined
    }
    // A field inside or a window above may have taken it.
    if (!isSeen(document.activeElement)) {
      const target = isSeen(leftAt.current) ? leftAt.current : element
      target.focus({preventScroll: true})
    }
    const noteFocus = ({target}: FocusEvent) => {
      leftAt.current = target
    }
    element.addEventListener('focusin', noteFocus)
    const stopFollowing = isMain ? followTitle(element) : undefined
    return () => {
      element.removeEventListener('focusin', noteFocus)
      stopFollowing?.()
    }
  }, [isMain, isOpen])

  return (
    <View
      ref={frame}
      role={isMain ? 'main' : undefined}
      style={[withoutOutline, style]}
      tabIndex={-1}
    >
      {children}
    </View>
  )
}

const withoutOutline: object = {outlineStyle: 'none'}
