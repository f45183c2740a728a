import {type ReactNode, useEffect, useEffectEvent, useRef, useState} from 'react'
import {type HostInstance, type StyleProp, View, type ViewStyle} from 'react-native'
import {findHeading, observeHeading} from '@/ui/layout/header/findHeading'
import {findDialog, trapFocus} from './trapFocus'

type FocusTrapProps = {
  children: ReactNode
  isOpen?: boolean
  /** Inside a React Native Modal, which is already a dialog in a browser. */
  isModal?: boolean
  /** The overlay's accessible name. */
  label?: string
  onEscape?: () => void
  style?: StyleProp<ViewStyle>
}

/** Wraps the content of an open overlay: keyboard focus and screen readers stay inside. */
export function FocusTrap({
  children,
  isOpen = true,
  isModal = false,
  label,
  onEscape,
  style,
}: FocusTrapProps) {
  const frame = useRef<HostInstance>(null)
  const restoreFocusOnUnmount = useRef<() => void>(undefined)
  // Read before the content mounts: one of its fields may take the focus.
  const [focusedBefore] = useState(readFocus)
  const handleEscape = useEffectEvent(() => onEscape?.())
  useEffect(() => {
    const element: unknown = frame.current
    // Tests run without a DOM.
    if (!isOpen || typeof HTMLElement === 'undefined' || !(element instanceof HTMLElement)) {
      return undefined
    }
    const stopUpdatingName = updateDialogName(element, label)
    const {restoreFocus, stop} = trapFocus(element, focusedBefore, () => handleEscape())
    restoreFocusOnUnmount.current = restoreFocus
    return () => {
      stopUpdatingName?.()
      stop()
    }
  }, [focusedBefore, isOpen, label])
  // A Modal keeps the focus until its closing animation ends.
  useEffect(() => () => restoreFocusOnUnmount.current?.(), [])

  return (
    <View
      aria-modal={isModal ? undefined : true}
      ref={frame}
      role={isModal ? undefined : 'dialog'}
      style={[withoutOutline, style]}
      tabIndex={-1}
    >
      {children}
    </View>
  )
}

const setDialogName = (dialog: HTMLElement, text: string) => {
  const name = text.trim().slice(0, 80)
  if (dialog.ariaLabel !== name) dialog.ariaLabel = name || null
}

const firstLine = (frame: HTMLElement) => frame.innerText.trim().split('\n')[0] ?? ''

/**
 * A dialog without a label is named after its heading, which changes with the steps of a flow, or after its
 * first text while there is no heading.
 */
const updateDialogName = (frame: HTMLElement, label: string | undefined) => {
  const dialog = findDialog(frame)
  setDialogName(dialog, label ?? findHeading(frame)?.textContent ?? firstLine(frame))
  if (label) return undefined
  return observeHeading(frame, heading => {
    if (heading) setDialogName(dialog, heading.textContent)
  })
}

const readFocus = () => (typeof document === 'undefined' ? null : document.activeElement)

const withoutOutline: object = {outlineStyle: 'none'}
