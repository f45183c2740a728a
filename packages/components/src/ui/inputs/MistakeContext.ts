import {createContext, use, useEffect, useRef} from 'react'
import type {HostInstance} from 'react-native'

/** Brings a field into view that a form refuses, where it scrolls. */
export const MistakeContext = createContext((_field: HostInstance) => {})

/** For a field: whoever presses "Save" further down sees what is wrong. Who types in it sees it anyway. */
export const useMistakeInView = (hasError: boolean, isFocused: boolean) => {
  const show = use(MistakeContext)
  const field = useRef<HostInstance>(null)
  const isOpen = useRef(isFocused)
  useEffect(() => {
    isOpen.current = isFocused
  }, [isFocused])
  const hadError = useRef(hasError)
  useEffect(() => {
    if (hasError && !hadError.current && !isOpen.current && field.current) show(field.current)
    hadError.current = hasError
  }, [hasError, show])
  return field
}
