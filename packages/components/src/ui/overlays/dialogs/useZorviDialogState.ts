import {useCallback, useState} from 'react'

/** Returns whether a dialog is visible, and functions to show and hide it. */
export const useZorviDialogState = ({initialVisible = false} = {}) => {
  const [isVisible, setIsVisible] = useState(initialVisible)
  const show = useCallback(() => setIsVisible(true), [])
  const hide = useCallback(() => setIsVisible(false), [])
  return [isVisible, show, hide] as const
}
