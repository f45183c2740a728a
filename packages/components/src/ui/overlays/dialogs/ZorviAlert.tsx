import {useState} from 'react'
import {useHasOpened} from '../layers/useHasOpened'
import {ZorviDialog} from './ZorviDialog'

type ZorviAlertProps = {
  onDismiss?: () => void
  /** Title and body. Nothing is shown if either is empty. */
  text?: readonly string[] | null
}

/** Opens a dialog whenever `text` is a new array. */
export function ZorviAlert({onDismiss, text}: ZorviAlertProps) {
  const [isVisible, setIsVisible] = useState(false)
  const [lastText, setLastText] = useState<ZorviAlertProps['text']>()
  const [[title, body], setShownText] = useState<readonly string[]>(['', ''])

  if (text !== lastText) {
    setLastText(text)
    if (text?.[0] && text[1]) {
      setShownText(text)
      setIsVisible(true)
    }
  }

  const dismiss = () => {
    setIsVisible(false)
    onDismiss?.()
  }

  return useHasOpened(isVisible) ? (
    <ZorviDialog
      body={body}
      closesWithScreen={false}
      onDismiss={dismiss}
      title={title}
      visible={isVisible}
    />
  ) : null
}
