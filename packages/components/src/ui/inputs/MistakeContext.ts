import {createContext, use, useEffect, useRef} from 'react'
import type {HostInstance} from 'react-native'

/** Brings a field into view that a form refuses, where it scrolls. One that is typed in stays where any of it shows. */
export const MistakeContext = createContext((_field: HostInstance, _isTyping: boolean) => {})

/** For a field: whoever presses "Save" further down sees what is wrong. */
export const useMistakeInView = (hasError: boolean, isFocused: boolean) => {
  const show = use(MistakeContext)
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
