import {useState} from 'react'

/** Props that `ZorviDialog` and `NewZorviDialog` share. */
export type DialogProps = {
  body?: string
  /** Whether the user may close the dialog without an action. */
  dismissable?: boolean
  learnMoreUrl?: string
  offerDontShowAgain?: boolean
  /** Receives whether "Don't show again" is checked, if it was offered. */
  onDismiss?: (dontShowAgain?: boolean) => void
  title?: string
  visible: boolean
}

/** State of the "Don't show again" checkbox, and a `dismiss` that passes it on. */
export const useDialogChoice = ({
  offerDontShowAgain = false,
  onDismiss,
}: Pick<DialogProps, 'offerDontShowAgain' | 'onDismiss'>) => {
  const [isChecked, setIsTicked] = useState(false)
  const dismiss = () => {
    if (offerDontShowAgain) onDismiss?.(isChecked)
    else onDismiss?.()
  }
  return {dismiss, isChecked, toggleChecked: () => setIsTicked(!isChecked)}
}
