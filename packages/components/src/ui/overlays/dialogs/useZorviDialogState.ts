import {useCallback, useState} from 'react'

/** Whether a dialog is visible, how to show it and how to hide it. */
export const useZorviDialogState = ({initialVisible = false} = {}) => {
  const [isVisible, setIsVisible] = useState(initialVisible)
  const show = useCallback(() => setIsVisible(true), [])
  const hide = useCallback(() => setIsVisible(false), [])
  return [isVisible, show, hide] as const
}
