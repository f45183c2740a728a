import {createContext, use, useEffect, useRef} from 'react'
import type {HostInstance} from 'react-native'

/**
 * Scrolls to a field with a validation error. A field that the user is typing in is only scrolled to if it is
 * completely hidden.
 */
export const ScrollToErrorContext = createContext((_field: HostInstance, _isTyping: boolean) => {})

/** Scrolls to the field when it gets an error, for users who pressed "Save" further down. */
export const useScrollToError = (hasError: boolean, isFocused: boolean) => {
  const show = use(ScrollToErrorContext)
  const field = useRef<HostInstance>(null)
  const isOpen = useRef(isFocused)
  useEffect(() => {
    isOpen.current = isFocused
  }, [isFocused])
  const hadError = useRef(hasError)
  useEffect(() => {
    if (hasError && !hadError.current && field.current) show(field.current, isOpen.current)
    hadError.current = hasError
  }, [hasError, show])
  return field
}
