import {useState} from 'react'
import {useIsNeeded} from '../layers/useIsNeeded'
import {ZorviDialog} from './ZorviDialog'

type ZorviAlertProps = {
  onDismiss?: () => void
  /** Title and body; a pair with an empty text means that there is nothing to tell. */
  text?: readonly string[] | null
}

/** Tells one thing in a dialog, each time it is given a new pair of texts. */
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

  return useIsNeeded(isVisible) ? (
    <ZorviDialog body={body} onDismiss={dismiss} title={title} visible={isVisible} />
  ) : null
}
