import {type ReactNode, useEffect, useEffectEvent, useRef, useState} from 'react'
import {type HostInstance, type StyleProp, View, type ViewStyle} from 'react-native'
import {findHeading, followHeading} from '@/ui/layout/header/findHeading'
import {dialogAround, encloseFocus} from './encloseFocus'

type EnclosedFocusProps = {
  children: ReactNode
  isOpen?: boolean
  /** Fills a window of the system's, which a browser takes for a dialog already. */
  isWindow?: boolean
  /** What a screen reader calls the overlay. */
  label?: string
  onEscape?: () => void
  style?: StyleProp<ViewStyle>
}

/** The frame of an open overlay: the keyboard and screen readers stay inside it. */
export function FocusTrap({
  children,
  isOpen = true,
  isWindow = false,
  label,
  onEscape,
  style,
}: EnclosedFocusProps) {
  const frame = useRef<HostInstance>(null)
  const handBackAtEnd = useRef<() => void>(undefined)
  // Asked before the content is there: a field of it may take the focus at once.
  const [focusedBefore] = useState(readFocus)
  const handleEscape = useEffectEvent(() => onEscape?.())
  useEffect(() => {
    const element: unknown = frame.current
    // Tests draw without a browser.
    if (!isOpen || typeof HTMLElement === 'undefined' || !(element instanceof HTMLElement)) {
      return undefined
    }
    const stopNaming = nameDialog(element, label)
    const {handBack, stop} = encloseFocus(element, focusedBefore, () => handleEscape())
    handBackAtEnd.current = handBack
    return () => {
      stopNaming?.()
      stop()
    }
  }, [focusedBefore, isOpen, label])
  // A window keeps the focus until it has slid away.
  useEffect(() => () => handBackAtEnd.current?.(), [])

  return (
    <View
      aria-modal={isWindow ? undefined : true}
      ref={frame}
      role={isWindow ? undefined : 'dialog'}
      style={[withoutOutline, style]}
      tabIndex={-1}
    >
      {children}
    </View>
  )
}

const nameBy = (dialog: HTMLElement, text: string) => {
  const name = text.trim().slice(0, 80)
  if (dialog.ariaLabel !== name) dialog.ariaLabel = name || null
}

const firstLine = (frame: HTMLElement) => frame.innerText.trim().split('\n')[0] ?? ''

/**
 * A window without a name of its own is called by its heading, which changes with the steps of a
 * flow, and until there is one by its first text.
 */
const nameDialog = (frame: HTMLElement, label: string | undefined) => {
  const dialog = dialogAround(frame)
  nameBy(dialog, label ?? findHeading(frame)?.textContent ?? firstLine(frame))
  if (label) return undefined
  return followHeading(frame, heading => {
    if (heading) nameBy(dialog, heading.textContent)
  })
}

const readFocus = () => (typeof document === 'undefined' ? null : document.activeElement)

const withoutOutline: object = {outlineStyle: 'none'}
