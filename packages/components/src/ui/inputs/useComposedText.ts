import {useState} from 'react'
import {Platform, type TextInputProps} from 'react-native'

type Change = NonNullable<TextInputProps['onChange']>

/**
 * For controlled fields that change the typed text, such as full-width digits to plain ones. While the user
 * composes a word with an input method (Japanese), the field keeps the text as typed: changing the value
 * during composition duplicates the text in browsers.
 */
export const useComposedText = ({onChange, value}: Pick<TextInputProps, 'onChange' | 'value'>) => {
  const [composedText, setComposedText] = useState<string>()
  const handleChange: Change = event => {
    const {isComposing = false, text}: {isComposing?: boolean; text: string} = event.nativeEvent
    const field: unknown = event.target
    if (Platform.OS === 'web' && isComposing && field instanceof HTMLElement) {
      if (composedText === undefined) {
        field.addEventListener('compositionend', () => setComposedText(undefined), {once: true})
      }
      setComposedText(text)
    }
    onChange?.(event)
  }
  return {onChange: handleChange, value: composedText ?? value}
}
