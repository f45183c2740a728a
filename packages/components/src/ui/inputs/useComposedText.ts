import {useState} from 'react'
import {Platform, type TextInputProps} from 'react-native'

type Change = NonNullable<TextInputProps['onChange']>

/**
 * For controlled fields that change the typed text, such as full-width digits to plain ones. While the user
 * composes a word with an input method (Japanese), the field keeps the text as typed: changing the value
 * during composition duplicates the text in browsers.
 */
export const useSpelledText = ({onChange, value}: Pick<TextInputProps, 'onChange' | 'value'>) => {
  const [spelled, setSpelled] = useState<string>()
  const handleChange: Change = event => {
    const {isComposing = false, text}: {isComposing?: boolean; text: string} = event.nativeEvent
    const field: unknown = event.target
    if (Platform.OS === 'web' && isComposing && field instanceof HTMLElement) {
      if (spelled === undefined) {
        field.addEventListener('compositionend', () => setSpelled(undefined), {once: true})
      }
      setSpelled(text)
    }
    onChange?.(event)
  }
  return {onChange: handleChange, value: spelled ?? value}
}
