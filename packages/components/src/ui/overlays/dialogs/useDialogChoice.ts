import {useState} from 'react'

/** What `ZorviDialog` and `NewZorviDialog` are both given. */
export type DialogProps = {
  body?: string
  /** Whether the user may close the dialog without an action. */
  dismissable?: boolean
  learnMoreUrl?: string
  offerDontShowAgain?: boolean
  /** Hears whether "Don't show again" is ticked, when that was offered. */
  onDismiss?: (dontShowAgain?: boolean) => void
  title?: string
  visible: boolean
}

/** The tick of "Don't show again", and the closing that passes it on. */
export const useDialogChoice = ({
  offerDontShowAgain = false,
  onDismiss,
}: Pick<DialogProps, 'offerDontShowAgain' | 'onDismiss'>) => {
  const [isTicked, setIsTicked] = useState(false)
  const dismiss = () => {
    if (offerDontShowAgain) onDismiss?.(isTicked)
    else onDismiss?.()
  }
  return {dismiss, isTicked, toggleTick: () => setIsTicked(!isTicked)}
}
