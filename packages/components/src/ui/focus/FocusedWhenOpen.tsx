import {type ReactNode, useEffect, useRef} from 'react'
import {type HostInstance, type StyleProp, View, type ViewStyle} from 'react-native'
import {syncDocumentTitle} from '@/ui/layout/header/syncDocumentTitle'
import {isVisible} from './isVisible'

type FocusedWhenOpenProps = {
  children: ReactNode
  /** Whether this is the page's main element. Its heading becomes the page title. */
  isMain?: boolean
  isOpen: boolean
  style?: StyleProp<ViewStyle>
}

/**
 * Moves the keyboard focus to content that opens, because the previously focused element is hidden. When the
 * user returns, the last focused control gets the focus again.
 */
export function FocusedWhenOpen({children, isMain = false, isOpen, style}: FocusedWhenOpenProps) {
  const frame = useRef<HostInstance>(null)
  const lastFocused = useRef<unknown>(null)

  useEffect(() => {
    const element: unknown = frame.current
    // Tests run without a DOM.
    if (!isOpen || typeof HTMLElement === 'undefined' || !(element instanceof HTMLElement)) {
      return undefined
    }
    // Unless a field inside or a dialog above has taken the focus.
    if (!isVisible(document.activeElement)) {
      const target = isVisible(lastFocused.current) ? lastFocused.current : element
      target.focus({preventScroll: true})
    }
    const storeFocus = ({target}: FocusEvent) => {
      lastFocused.current = target
    }
    element.addEventListener('focusin', storeFocus)
    const stopSyncing = isMain ? syncDocumentTitle(element) : undefined
    return () => {
      element.removeEventListener('focusin', storeFocus)
      stopSyncing?.()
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
